/** The materials beside one lesson, and for staff those that it still lacks. */

import { webLink } from '../../../common/file-types';
import { filled } from '../../../common/record';
import { dotted } from '../../../common/words';
import type { ListedMaterial } from '../../../provider/contract';
import type { SessionMaterial } from '../../../rules/curriculum/session-materials';
import { classIdOf } from '../../frame/rights/class-rows';
import type { Learner } from '../context';
import { MATERIALS_STEP } from '../open-class';
import type { Course } from './course';
import { type Lesson, numberOf } from './lessons';

export function lessonMaterials(learner: Learner, course: Course, lesson: Lesson) {
  const { page, rules, role, isStaff } = learner;
  const { sMatShown, fbMaterials, matListErr, lmsSchedRows } = page.state;
  const records = recordsOf(learner, course);
  const all = rules.sessions
    .mergeCatalogAndLms(lesson, role, records)
    .filter((row) => isStaff || isReleased(learner, row, lesson));
  const { rows, remain } = rules.sessions.paginate(all, sMatShown, MATERIALS_STEP);
  const hasClass = course.openClass !== undefined;
  const error = hasClass ? matListErr : '';
  const isLoading = hasClass && !(fbMaterials && lmsSchedRows);
  return {
    rows: rows.map((row) =>
      rowOf(
        learner,
        row,
        records.find((record) => record === row.lmsRow),
      ),
    ),
    remain,
    more: () => page.setState({ sMatShown: sMatShown + MATERIALS_STEP }),
    isLoading,
    isEmpty: all.length === 0 && !isLoading && !error,
    error,
    hasFailed: error !== '',
    retry: () => page.retryMaterials(),
    notice: '',
    preview: page.matPreviewVals('lessonMat'),
    waiting: isStaff ? waitingLines(learner, course, lesson, all) : [],
  };
}

/** The page may still hold the list of the last class, whose sessions have the same numbers. */
function recordsOf({ page, isStaff, uid }: Learner, { openClass }: Course): readonly ListedMaterial[] {
  const { fbMaterials, fbMaterialsClass } = page.state;
  if (!openClass || classIdOf(openClass) !== fbMaterialsClass) return [];
  if (isStaff) return filled(fbMaterials);
  return (
    globalThis.OEMaterials?.learnerRowsForClass(fbMaterials, fbMaterialsClass, openClass.programId, uid) ?? []
  );
}

/** As in the class's list: nothing before its session has ended. Of an opaque row the server has decided that. */
function isReleased({ page, rules: { schedule } }: Learner, { lmsRow }: SessionMaterial, lesson: Lesson) {
  if (lmsRow?.opaque) return true;
  const material = lmsRow ?? { sessionNo: numberOf(lesson) };
  return schedule.materialReleased(
    material,
    page.state.lmsSchedRows,
    schedule.todayVn(),
    schedule.nowMinVn(),
  );
}

function rowOf(learner: Learner, row: SessionMaterial, record: ListedMaterial | undefined) {
  const { page, rules, isStaff } = learner;
  const isLocked = Boolean(record?.opaque && !record.released);
  const isInStore = record?.opaque
    ? !isLocked
    : row.action === 'open_lms' && (isStaff || record?.status === 'published');
  const isLink = !record?.opaque && (row.action === 'open_url' || row.action === 'login_url');
  const inStore = `Mở tệp trên kho${record?.status === 'draft' ? ' · Nháp' : ''}`;
  const status = isInStore ? inStore : rules.sessions.availabilityLabel(row.action);
  const id = record?.ref || row.lmsId || row.sourceId;
  const chrome = page.openChrome('lesson', record?.ref || record?.id || id);
  const titled = { ...record, title: row.title };
  return {
    id,
    title: isStaff ? page.matTitle(titled) : page.learnerMatTitle(titled),
    meta: dotted(kindOf(learner, row), !isLocked && status, row.cell, isStaff && row.lmsId),
    icon: isLocked ? 'lock' : 'description',
    open: record && isInStore ? page.openPublishedMaterial(record, 'lesson') : null,
    ...chrome,
    openLabel: chrome.openBusy ? chrome.openLabel : 'Mở tệp trên kho lớp',
    href: isLink ? webLink(row.href) : '',
    linkLabel: row.action === 'login_url' ? 'Mở liên kết (cần đăng nhập)' : 'Mở liên kết',
    lock: globalThis.OEMaterials?.learnerReleaseLabel(record),
  };
}

function kindOf({ rules }: Learner, { relation, childCount = 0, kind }: SessionMaterial): string {
  if (relation === 'folder_ref') return `Bộ tham khảo · ${childCount} mục con`;
  return relation === 'webapp' ? 'Bài trên web' : rules.sessions.kindLabel(kind);
}

function waitingLines(
  { rules: { sessions } }: Learner,
  { openClass, code }: Course,
  lesson: Lesson,
  rows: readonly SessionMaterial[],
): string[] {
  const programId = openClass?.programId || sessions.programIdOfLevel(code);
  const lacking = sessions.staffWaitForSession(programId, lesson.id).map(({ sourceId, title, match }) => {
    const listed = lesson.materials?.find((material) => material.sourceId === sourceId);
    return [listed?.title || title, sessions.waitLabel(match)].filter(Boolean).join(' · ');
  });
  const conflicts = rows.filter(({ matchConflict }) => matchConflict);
  return [...lacking, ...conflicts.map(() => 'Cần đối chiếu · bản đang dùng khác bản trong kho')];
}
