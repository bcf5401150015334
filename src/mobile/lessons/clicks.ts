/*
 * Answers the taps on lesson materials: links, files, listening sets and the publishing of a set.
 * A button carries only an id or a small JSON name. For sets, practice pages and study steps the
 * handlers read the materials again and search them for that name, so a screen painted earlier
 * cannot open or publish what has since gone. A failed search throws with a Vietnamese message; a
 * successful one goes on to the viewer or to publishing.
 */
import { isStaffRole } from '../../common/centre/staff-role';
import { fields } from '../../common/record';
import { text } from '../../common/text';
import type { SignedUser } from '../../provider/contract';
import type { PhoneRuntime } from '../../runtime/phone';
import { openFile } from '../files/open-file';
import type { Click, Clicks } from '../screens/screen';
import { notify } from '../ui/notice';
import { lessons, viewerWith } from './load-script';
import type { AudioSet } from './rules';
import type { Opened, Read } from './viewer/file';
import { showMaterials } from './withdrawn';

/**
 * The keys are the attributes that the cards write on their buttons, so a key and its markup must
 * change together. The two audio attributes hold the JSON of a `SetName`; the other two hold a
 * material's id.
 */
export const materialClicks: Clicks = {
  'data-external-material': openLink,
  'data-publish-audio-set': publishAudioSet,
  'data-audio-lesson': openAudioLesson,
  'data-file': openMaterialFile,
};

const lessonChanged = 'Bài nghe đã thay đổi. Chọn buổi lại để cập nhật.';

/** Names one listening set, as the buttons carry it. */
export interface SetName {
  readonly classId: string;
  /**
   * A number, because `publishAudioSet` compares it with `===` against the row's own.
   */
  readonly sessionNo: number;
  /**
   * Its prefix also decides how the set is played: see `openAudioLesson` and `gapOf`.
   */
  readonly setKey: string;
}

/**
 * An empty attribute is read as `{}`, since `JSON.parse` throws on an empty string. The name then
 * fits no set, and the handlers answer with their usual message.
 */
function setNameOf(value: string): SetName {
  const { classId, sessionNo, setKey } = fields(JSON.parse(value || '{}'));
  return { classId: text(classId), sessionNo: Number(sessionNo), setKey: text(setKey) };
}

function isStaff(user: SignedUser | null): boolean {
  return isStaffRole(user?.role);
}

async function publishAudioSet({ runtime, button, value }: Click): Promise<void> {
  if (!isStaff(runtime.snapshot().user)) throw new Error('Chỉ giáo viên hoặc quản trị phát học liệu.');
  const { classId, sessionNo, setKey } = setNameOf(value);
  const [materials, classes] = await Promise.all([
    runtime.read('listMaterials', {}),
    runtime.read('myClasses'),
  ]);
  const set = lessons()
    .staffAudioSets(materials, classes)
    .find((row) => row.classId === classId && row.sessionNo === sessionNo && row.key === setKey);
  // The set is judged by the rows just read, not by the card. One that lost a track, or that
  // somebody else has already published, stops here.
  if (!set?.complete || set.draftCount === 0) {
    throw new Error('Bộ nghe đã thay đổi. Mở lại danh sách để kiểm tra.');
  }
  // Disabled while the publishing runs, so that a second tap cannot start it again. `finally`
  // gives the button back after a failure too, and the error still reaches the caller.
  button.disabled = true;
  try {
    const { programId } = set.rows[0] ?? {};
    const ids = set.rows.map(({ id }) => id);
    await globalThis.QuiloSharedDemo?.publishCourseAudioSet({ classId, programId, sessionNo, ids });
    notify('Đã phát cả bộ nghe cho lớp.');
  } finally {
    button.disabled = false;
  }
}

async function openAudioLesson({ runtime, value }: Click): Promise<void> {
  const { classId, sessionNo, setKey } = setNameOf(value);
  const materials = await runtime.read('listMaterials', {});
  const viewer = await viewerWith('openContinuous');
  // Staff listen to drafts before they publish them; with nobody signed in the flag depends on a
  // role of undefined.
  const includeDrafts = isStaff(runtime.snapshot().user);
  const set = lessons()
    .audioSets(materials, classId, sessionNo, { includeDrafts })
    .find(({ key }) => key === setKey);
  if (!set?.rows.length) throw new Error(lessonChanged);
  const open: Read = (id, signal, still) => runtime.read('openMaterial', { id, signal }, still);
  // A set that does not say is continuous: only an explicit false turns it off. `gapOf` adds no
  // `gap` key at all for other kinds of set.
  const options = { title: set.title, continuous: set.continuous !== false, ...gapOf(set) };
  // The chosen method is called apart from its viewer, so neither of the two may rely on `this`.
  const openSet = setKey.startsWith('vocabulary-') ? viewer.openContinuous : viewer.openPlaylist;
  const ids = set.rows.map((row) => row.id);
  await showMaterials(ids, openSet(set.rows, open, options));
}

/** The pause between two tracks in seconds; the tracks of a Movers listening test follow each other without one. */
function gapOf({ key }: AudioSet): { readonly gap?: string } {
  if (key.startsWith('movers-')) return { gap: '0' };
  return key.startsWith('vocabulary-') ? { gap: '2' } : {};
}

async function openLink({ runtime, value: id }: Click): Promise<void> {
  const links = globalThis.QuiloExternalLinks;
  if (!links) throw new Error('Chưa tải được chức năng mở liên kết học liệu.');
  await links.openMaterial(id, (given) => runtime.read('openMaterial', { id: given }), window);
}

async function openMaterialFile({ runtime, button, value: id }: Click): Promise<void> {
  const { practice, studyPage, studyLesson } = button.dataset;
  const viewer = await viewerWith('openFrom');
  // The target is found before the file is asked for, so a withdrawn practice page or a changed
  // step throws without opening the material. A practice button wins over a study page, and a
  // plain file has no target. The target is spread last, which lets its title replace the
  // material's.
  const load = async (signal: AbortSignal, still: () => boolean): Promise<Opened> => {
    const target = practice
      ? await practiceTarget(runtime, id, practice)
      : studyPage
        ? await studyTarget(runtime, id, Number(studyPage), studyLesson)
        : {};
    return { ...(await runtime.read('openMaterial', { id, signal }, still)), ...target };
  };
  // Only an exact false means that there was nothing to open; any other result passes without a
  // notice.
  if ((await showMaterials([id], viewer.openFrom(load, id, openFile))) === false)
    notify('Tệp chưa có đường dẫn mở.');
}

/** Looked up afresh: the practice page may have been withdrawn since the screen was painted. */
async function practiceTarget(runtime: PhoneRuntime, id: string, lesson: string): Promise<Opened> {
  const [materials, classes] = await Promise.all([
    runtime.read('listMaterials', {}),
    runtime.read('myClasses'),
  ]);
  // Lessons are compared as strings, just as the button's `data-practice` holds them. Only the
  // target turns the lesson into a number.
  const group = lessons()
    .practiceGroups(materials, classes)
    .find((row) => row.materialId === id && row.lesson === lesson);
  if (!group) throw new Error('Phần thực hành không còn được phép xem.');
  return { practiceTarget: Number(lesson), title: `Buổi ${lesson} · ${group.label}` };
}

async function studyTarget(
  runtime: PhoneRuntime,
  id: string,
  page: number,
  lesson: string | undefined,
): Promise<Opened> {
  const materials = await runtime.read('listMaterials', {});
  const material = materials.find((row) => row.id === id);
  const guide = globalThis.QuiloCourseMedia?.materialStudyGuide(material, Number(lesson));
  // Also true when there is no guide, so a missing guide and a page that is no longer among its
  // steps end in the same message.
  if (!guide?.steps.some((step) => step.page === page)) {
    throw new Error('Hoạt động đã thay đổi. Mở lại buổi học để cập nhật.');
  }
  return { studyTarget: { page, expectedSHA: guide.expectedSHA, sourceId: guide.documentId } };
}
