/** The materials of a class as learners, parents and teachers see them listed. */

import { isStaffRole } from '../../../common/centre/staff-role';
import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { ListedMaterial } from '../../../provider/contract';
import type { Portal } from '../../portal';

export const methods = {
  /** The learner's level page. Its card shows as soon as the class has any, though none may be released yet. */
  classMaterials(this: Portal) {
    const { fbMaterials, lmsClassId, lmsProgramId, lmsViewUid, phChild, lmsSchedRows, phSchedRows } =
      this.state;
    const role = this.myRole();
    const subject = globalThis.OELmsView?.subjectUid(role, {
      hvUid: this.signedUser()?.uid,
      phChild,
      viewUid: lmsViewUid,
    });
    // The class record's own programme wins; lmsProgramId serves while no record is found or its
    // programme is empty.
    const programId = this.classOf(lmsClassId)?.programId || lmsProgramId;
    // This is taken before the release filter: a learner whose class has three rows, none opaque
    // and none released, gets hasAny true and an empty list.
    const visible =
      globalThis.OEMaterials?.learnerRowsForClass(fbMaterials, lmsClassId, programId, subject) ?? [];
    const isStaff = isStaffRole(role);
    const schedule = globalThis.OEScheduleOps;
    const sessions = role === 'ph' ? phSchedRows : lmsSchedRows;
    // Staff get every visible row. For others an opaque row stays listed and learnerRow may lock
    // it, while an ordinary row waits for its release. Without the schedule rules the last test is
    // undefined, so such a row stays hidden.
    const isListed = (row: ListedMaterial) =>
      isStaff ||
      row.opaque ||
      schedule?.materialReleased(row, sessions, schedule.todayVn(), schedule.nowMinVn());
    return {
      ...listAround(this),
      hasAny: visible.length > 0,
      rows: visible
        .filter(isListed)
        .map((row) => learnerRow(this, row, isStaff ? this.matTitle(row) : this.learnerMatTitle(row))),
    };
  },

  /** The parent's materials tab. */
  parentMaterials(this: Portal) {
    const open = this.childMaterials();
    const around = listAround(this);
    // Null means the list has not come, which is pending and not empty. An empty list counts as
    // empty only without an error or a notice, so neither is contradicted.
    return {
      ...around,
      isPending: open === null,
      isEmpty: open?.length === 0 && !around.hasFailed && !around.notice,
      rows: filled(open).map((row) => learnerRow(this, row, this.learnerMatTitle(row))),
    };
  },

  /** The teacher's class page: drafts and templates too. */
  teacherMaterials(this: Portal) {
    const { fbMaterials, fbMaterialsClass, gvClass } = this.state;
    const around = listAround(this);
    // The store keeps its rows in fbMaterials too, so a list counts as loaded only if it was read
    // for this class. If A1's rows are held while gvClass is A2, the page is loading, and the
    // filter below keeps A1's rows out.
    const isLoaded = fbMaterials !== null && fbMaterialsClass === gvClass;
    const rows = filled(fbMaterials)
      .filter(({ classId }) => classId === gvClass)
      .map((row) => ({
        id: row.id,
        title: this.matTitle(row),
        kindLabel: (row.isTemplate ? 'Mẫu · ' : '') + kindLabelOf(row),
        state: row.status === 'published' ? 'Đã phát hành' : 'Nháp',
        open: this.openPublishedMaterial(row, 'class'),
        ...this.openChrome('class', row.id),
      }));
    return {
      ...around,
      rows,
      loading: !isLoaded,
      isEmpty: isLoaded && !around.hasFailed && rows.length === 0,
    };
  },
};

/** For the part `material-state`. */
function listAround(page: Portal) {
  const { classMatNotice, matListErr: error } = page.state;
  // One text can stand in both fields; it is then shown as the error alone, not twice.
  const notice = classMatNotice === error ? '' : classMatNotice;
  return {
    notice,
    error,
    hasFailed: error !== '',
    retry: () => page.retryMaterials(),
    preview: page.matPreviewVals('classMat'),
  };
}

const kindLabelOf = ({ kind }: ListedMaterial) => globalThis.OEMaterials?.kindLabel(kind) ?? text(kind);

/** For the part `material-rows`. */
function learnerRow(page: Portal, row: ListedMaterial, title: string) {
  const rules = globalThis.OEMaterials;
  // An opaque row is locked until its release; any other row that got as far as here can be
  // opened.
  const isLocked = Boolean(row.opaque && !row.released);
  return {
    title,
    kindLabel: kindLabelOf(row),
    meta: rules?.learnerListMeta(row) ?? (row.sessionNo ? `Buổi ${row.sessionNo}` : ''),
    canOpen: !isLocked,
    lockOn: isLocked,
    lock: isLocked ? (rules?.learnerReleaseLabel(row) ?? 'Chưa mở') : '',
    open: page.openPublishedMaterial(row, 'class'),
    ...page.openChrome('class', row.ref || row.id),
  };
}
