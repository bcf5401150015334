/** The materials that are bound to the open lesson, and the sources that only staff see. */
import { filled } from '../../../common/record';
import { trimmed } from '../../../common/text';
import type { DataOperations, ListedMaterial } from '../../../provider/contract';
import type { ClassRecord, Material } from '../../../records';
import { refusalOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Pages, Portal } from '../../portal';
import { type Layers, layersOf } from './layers';
import { addressOf, staffLinks, staffSources } from './staff-sources';

interface State {
  readonly gvSessMatNotice: Notice | null;
  readonly gvSessMatBusy: boolean;
}

export const state: State = { gvSessMatNotice: null, gvSessMatBusy: false };

export const pages: Pages = ['gvSession'];
export const shows = (page: Portal): boolean => page.state.gvTab === 'content';

/**
 * Both parts are built from the same `layers`, so the materials list and the staff's sources speak
 * of one lesson. `isEmpty` needs more than an empty list of sources: the old staff record must
 * have been answered and the layers be ready, or "nothing here" would show during loading.
 */
export function bindings(page: Portal) {
  const layers = layersOf(page);
  const { classId, programId, sessionNo, lesson, legacy, content, isReady } = layers;
  const { gvSessMatNotice, gvSessMatBusy: busy, matListErr: error } = page.state;
  const groups = groupsOf(page, layers);
  const sources = staffSources(page, layers);
  // ESL and quality activities are staff content as well, so a lesson that has only these isn't
  // reported as empty.
  const hasActivities = trimmed(content?.esl) !== '' || trimmed(content?.qa) !== '';
  return {
    lessonMaterials: {
      lead: leadOf(page, layers),
      canEdit: page.isAdminNow() && sessionNo !== null,
      preview: page.matPreviewVals('lessonMat'),
      notice: gvSessMatNotice,
      error,
      retry: () => page.retryMaterials(),
      busy,
      groups,
      empty: groups.length > 0 || error ? '' : emptyText(page, layers),
      // The last notice is cleared first, so it can't be read as the outcome of the form that
      // opens now. `sessionNo` is passed on as undefined when the lesson has no plain number.
      add() {
        page.setState({ gvSessMatNotice: null });
        page.addClassMaterial(classId, programId, 'oe-sess-mat-add', sessionNo ?? undefined);
      },
      showAll: () => page.showClassMaterials(classId),
      editSources: () => page.openSessLinks(),
    },
    staffPart: {
      waiting: globalThis.OESessions?.staffWaitForSession(programId, lesson.id).length ?? 0,
      sources,
      isEmpty: legacy !== null && isReady && sources.length === 0 && !hasActivities,
    },
  };
}

/** What stands among the staff's sources is not listed twice. */
function groupsOf(page: Portal, layers: Layers) {
  const { classId, sessionNo } = layers;
  if (sessionNo === null) return [];
  const links = staffLinks(page, layers);
  // A material matches a link by its own id or by the source it came from. The check on `sourceId`
  // matters: without it, a row and a link that both lack a source would count as equal, and the
  // row would vanish from the list.
  const isSource = ({ id, sourceId }: ListedMaterial) =>
    links.some((link) => link.materialId === id || (Boolean(sourceId) && link.sourceId === sourceId));
  // A row has to name this lesson number explicitly. In lesson 12, a row bound to 11 and 12 stays,
  // while one for which `explicitSessions` gives nothing is dropped. Personal and archived rows
  // are left out for admins too.
  const bound = filled(page.state.fbMaterials).filter(
    (row) =>
      row.classId === classId &&
      globalThis.OESessions?.explicitSessions(row)?.includes(sessionNo) &&
      !row.archived &&
      row.visibility !== 'personal' &&
      !isSource(row),
  );
  // The order of the groups is that of `GROUPS`. A row without a kind, or with a kind that no
  // group lists, isn't shown. Empty groups are removed, which lets `bindings` take `groups.length
  // > 0` to mean that there is at least one material.
  return filled(globalThis.OEMaterials?.GROUPS)
    .map(({ id, label, kinds }) => ({
      id,
      label,
      rows: bound
        .filter(({ kind }) => kind && kinds.includes(kind))
        .map((row) => sessMatRow(page, row, classId)),
    }))
    .filter(({ rows }) => rows.length > 0);
}

function leadOf(page: Portal, { classId, sessionNo, legacy, lesson }: Layers): string {
  if (sessionNo === null) return lesson.id || lesson.no ? 'Buổi bổ trợ.' : '';
  const lead = `Tài liệu gắn buổi ${sessionNo} của lớp ${classId}. Học viên chỉ nhận mục đã phát hành dành cho học viên; giáo án/đáp án chỉ giáo viên.`;
  // The added sentence on the old store is for admins, and only when the old record names a class
  // other than the open one.
  if (!page.isAdminNow() || !legacy?.classId || legacy.classId === classId) return lead;
  return `${lead} Kho cũ (ESL/giáo án) của buổi này gắn lớp ${legacy.classId} — chỉ áp cho lớp đó, không áp cho lớp ${classId}.`;
}

/**
 * Used only when there are no groups and no load error. The order of the checks matters: a lesson
 * without a number is explained before loading is considered, and a null list means "still
 * loading", which must not be told as "none".
 */
function emptyText(page: Portal, { classId, sessionNo, lesson }: Layers): string {
  if (!lesson.id && !lesson.no) return '';
  if (sessionNo === null)
    return 'Buổi bổ trợ không có số buổi theo lộ trình — học liệu gắn theo số buổi nên không hiện ở đây.';
  if (!page.state.fbMaterials) return 'Đang tải học liệu của lớp…';
  const advice = page.isAdminNow() ? ' Bấm “Thêm học liệu cho buổi này”.' : '';
  return `Chưa có học liệu nào gắn buổi ${sessionNo} của lớp ${classId}.${advice}`;
}

function sessMatRow(page: Portal, row: ListedMaterial, classId: ClassRecord['code']) {
  const rules = globalThis.OEMaterials;
  const title = page.matTitle(row);
  const isPublished = row.status === 'published';
  // Builds a handler for a button; nothing is sent until it is pressed. `wanted` serves twice: it
  // is what the press is compared by, and what is written into the held row afterwards, so it has
  // to describe the full effect of `ask`. Archiving therefore lists the status `draft` as well.
  const change =
    (
      wanted: Partial<Material>,
      ask: (data: DataOperations) => Promise<unknown>,
      done: string,
      failure: string,
    ) =>
    () =>
      save(page, {
        busy: 'gvSessMatBusy',
        content: { id: row.id, wanted },
        changes: (data) => page.materialChanges(data, row, wanted),
        ask,
        // The held row is patched without a new load, so the list follows at once: an archived row
        // drops out through the filter in `groupsOf`.
        done() {
          page.patchMaterial(row.id, wanted);
          page.setState({ gvSessMatNotice: notice(done) });
        },
        failed: (error) =>
          page.setState({ gvSessMatNotice: notice(refusalOf(error, failure, 'lỗi không rõ'), 'danger') }),
        // Rereads only while the held materials are still this class's; otherwise a late answer
        // would load a class the page has left.
        reread: () => page.state.fbMaterialsClass === classId && page.loadMaterials(classId),
      });
  // `open` and `href` exclude each other: a row with a stored file gets the handler and an empty
  // address, and a row without one gets at most a web link.
  return {
    id: row.id,
    title,
    meta: `${rules?.kindLabel(row.kind)} · ${rules?.audienceLabel(row)}`,
    state: isPublished ? 'Đã phát hành' : 'Nháp — học viên chưa thấy',
    tone: isPublished ? 'ok' : 'warn',
    open: row.storagePath ? page.openPublishedMaterial(row, 'lesson') : null,
    href: row.storagePath ? '' : addressOf(row),
    ...page.openChrome('lesson', row.id),
    edit: () => page.openMaterialForm(row, `oe-sess-mat-edit-${row.id}`),
    toggleLabel: isPublished ? 'Rút về nháp' : 'Phát hành',
    toggle: change(
      { status: isPublished ? 'draft' : 'published' },
      (data) => data.publishMaterial(row.id, !isPublished),
      isPublished ? `Đã rút “${title}” về nháp.` : `Đã phát hành “${title}”.`,
      'Không đổi trạng thái được',
    ),
    archive: change(
      { archived: true, status: 'draft' },
      (data) => data.archiveMaterial(row.id, true),
      `Đã lưu trữ “${title}” (không xoá tệp; khôi phục trong Kho học liệu, lọc “Đã lưu trữ”).`,
      'Không lưu trữ được',
    ),
  };
}
