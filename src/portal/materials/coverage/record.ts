/** One record: who gets it, where it comes from, its sessions, its copies for classes and its history. */

import { isClassKind } from '../../../common/centre/material-kinds';
import { hhmm } from '../../../common/clock';
import { entryOf } from '../../../common/record';
import { vietnamTime } from '../../../common/vietnam-time';
import { dotted } from '../../../common/words';
import type { ClassCopyAnswer, MaterialAuditRow } from '../../../provider/contract';
import type { Material } from '../../../records';
import { form } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import type { Portal } from '../../portal';
import {
  fileLine,
  isRecordGone,
  kindOf,
  listed,
  type MaterialRow,
  recordOf,
  scopeOf,
  sessionsOf,
  showsView,
  stateOf,
  tie,
} from './records';

/**
 * Shows one record with its origin, sessions and history, and runs the actions on it. Opening a
 * record forgets the history held so far, updated asks for that of the record in r4MatId, and
 * r4ReadHistory reads it again after a write. Linking and unlinking go through tie, a class copy
 * through r4Write, and a form is emptied only when an answer comes back.
 */
export const shows = showsView('mat');

const history = keyedLoad({
  ask: (data, id: Material['id']) => data.listMaterialAudit(id),
  failure: () => 'Không tải được lịch sử.',
});

const newSession = form({ no: 'oe-r4-link-no' });
const classCopy = form({ classId: 'oe-r4-link-class', no: 'oe-r4-link-class-no' });

/** The view is also reached by the way back from the recipient check, for a record that it has not shown yet. */
export function updated(page: Portal): void {
  // The id comes from the state, not from r4OpenMat, so a record reached through r4Go alone gets
  // its history as well.
  history(page).want(page.state.r4MatId);
}

export const methods = {
  r4OpenMat(this: Portal, r4MatId: Material['id'], keepsNotice = false): void {
    // Forgetting first makes a second opening of the same record read its history afresh.
    history(this).forget();
    // These fields belong to the admin slot for opened files. Blanking them keeps a file opened
    // from another record from staying on show here.
    const closedFile = { matOpenHref: '', matOpenTitle: '', matOpenMatId: '' };
    // r4Go sets the notice to null before it spreads this patch, so passing the present notice
    // along lets the result of a write survive the change of view.
    this.r4Go('mat', { r4MatId, ...closedFile, ...(keepsNotice && { r4Notice: this.state.r4Notice }) });
  },

  /** After a write. */
  r4ReadHistory(this: Portal): Promise<void> {
    return history(this).reload();
  },
};

function unlink(page: Portal, record: MaterialRow, no: number): void {
  // The sessions in the answer are those that remain: removing 3 from 3 and 5 reports 5, and an
  // empty list means that the record is kept without a session.
  tie(
    page,
    record,
    no,
    false,
    ({ sessions }) =>
      `Đã gỡ buổi ${no}. ` +
      (sessions.length > 0
        ? `Còn gắn buổi ${listed(sessions)}.`
        : 'Không còn gắn buổi nào — tài liệu vẫn giữ.'),
  );
}

async function link(page: Portal, record: MaterialRow): Promise<void> {
  const no = Number.parseInt(newSession.read().no, 10);
  // The negated test also catches NaN, which an empty field gives and which a plain no < 1 would
  // let through.
  if (!(no >= 1)) {
    page.r4Refuse('Nhập số buổi theo lộ trình (1, 2, 3…).');
    return newSession.refuse('no');
  }
  const linked = await tie(
    page,
    record,
    no,
    true,
    ({ sessions }) => `Đã gắn buổi ${no}. Đang gắn: buổi ${listed(sessions)}.`,
  );
  // After a failure the number stays in the field for another try.
  if (linked) newSession.fill();
}

async function copyToClass(page: Portal, record: MaterialRow): Promise<void> {
  const typed = classCopy.read();
  // " ab1 " becomes "AB1", and a field of spaces counts as empty and is refused.
  const classId = typed.classId.trim().toUpperCase();
  if (!classId) {
    page.r4Refuse('Nhập mã lớp.');
    return classCopy.refuse('classId');
  }
  // The session is optional: an empty field gives null, and the copy is made for the class without
  // one.
  const no = typed.no ? Number.parseInt(typed.no, 10) : null;
  const copied = await page.r4Write(
    (data) => data.linkMaterialToClass(record.id, classId, no),
    (answer) => copyLine(answer, classId, no),
    (data) => page.materialChanges(data, record),
  );
  if (copied) classCopy.fill();
}

function copyLine(
  { existed, pendingFile, sessions }: ClassCopyAnswer,
  classId: string,
  no: number | null,
): string {
  // A class that already has its copy gets no second one. With session 4 typed, the line says that
  // 4 was added and lists the sessions now tied; a new draft names just the class and the session.
  const copy = existed
    ? `Bản của lớp ${classId} đã có — ${no ? `đã gắn thêm buổi ${no}; ` : ''}đang gắn buổi ${listed(sessions) || '(chưa gắn)'}.`
    : `Đã tạo bản nháp cho lớp ${classId}${no ? ` buổi ${no}` : ''}.`;
  // Told apart from the first sentence, since a copy may lack its file whether it is new or not.
  const file = pendingFile
    ? 'Bản của lớp CHƯA có tệp — tải tệp lên trước khi phát hành.'
    : 'Tệp đã có ở bản của lớp.';
  return `${copy} ${file}`;
}

const actionLabels = {
  materialSave: 'Lưu / sửa',
  materialPublish: 'Phát hành',
  materialUnpublish: 'Rút về nháp',
  materialArchive: 'Lưu trữ',
  materialRestore: 'Khôi phục',
  materialLinkSession: 'Gắn buổi',
  materialUnlinkSession: 'Gỡ buổi',
  materialLinkClass: 'Tạo bản cho lớp',
  materialMapSource: 'Ánh xạ từ kho',
};

function historyLine(
  page: Portal,
  { atMs, action, sessionNo, classId, rightsChecked, byUid }: MaterialAuditRow,
) {
  // An action without a label here is shown by its raw code, and an author without a known name by
  // the general word for the administration.
  const parts = [
    atMs && `${hhmm(vietnamTime(atMs).minute)} ${page.dayLabel(atMs)}`,
    entryOf(actionLabels, action) ?? action,
    sessionNo && `buổi ${sessionNo}`,
    classId && `lớp ${classId}`,
    rightsChecked && 'đã xác nhận quyền phân phối',
    page.personName(byUid) || 'quản trị',
  ];
  return dotted(...parts);
}

function infoOf(page: Portal, record: MaterialRow): string {
  // An external link is named first, because such a record has no stored file to describe.
  const file = record.sourceType === 'url' ? 'đường dẫn ngoài' : fileLine(page, record) || 'chưa có tệp';
  return dotted(kindOf(record.kind), scopeOf(record), file);
}

function originOf({ programId, sourceId, linkedFrom }: MaterialRow): string {
  // Without a source id, linkedFrom alone tells a copy of a programme-level record from a direct
  // upload.
  if (!sourceId) return linkedFrom ? 'Chép từ bản cấp khóa' : 'Tải lên trực tiếp';
  const entries = globalThis.OER4?.programOf(programId)?.s.flatMap(({ it }) => it);
  // An entry has the source id at index 0 and its name at index 3. A source listed in several
  // sessions gives the name from the first, and one that isn't found falls back to a general text.
  const name = entries?.find(([id]) => id === sourceId)?.[3];
  return `Nguồn trong kho: ${name || 'có mã nguồn'}${linkedFrom ? ' · chép từ bản cấp khóa' : ''}`;
}

function recordView(page: Portal, record: MaterialRow) {
  const { id, kind } = record;
  const { numbers, line, isByCatalog } = sessionsOf(record);
  const { answer, loading, error } = history(page);
  const { openReady, openStatusOn, openStatus } = page.openChrome('admin', id);
  // Wraps a form action: preventDefault stops the browser from submitting the form and loading a
  // new page, and the action gets the record that was on show.
  const submitted = (act: typeof link) => (event: Event) => {
    event.preventDefault();
    return act(page, record);
  };
  return {
    ...stateOf(record),
    title: page.matTitle(record),
    info: infoOf(page, record),
    audience: globalThis.OEMaterials?.audienceLabel(record) ?? '',
    origin: originOf(record),
    view: globalThis.OER4?.hasFile(record) ? page.openPublishedMaterial(record, 'admin') : null,
    viewStatus: openStatusOn ? openStatus : '',
    preview: openReady ? page.matPreviewVals('mat') : null,
    edit: () => page.leaveForm(() => page.openMaterialForm(record)),
    publishLabel: record.status === 'published' ? 'Rút về nháp' : 'Phát hành…',
    // r4Asked fixes the record as seen now, and its status decides whether the check publishes or
    // withdraws. The rights tick starts cleared, so one given for another record can't carry over.
    checkRecipients: () => page.leaveForm(() => page.r4Go('pub', { r4Asked: record, r4Rights: false })),
    busy: page.state.r4Write,
    sessionLine: line,
    isByCatalog,
    sessions: numbers.map((no) => ({ no, unlink: () => unlink(page, record, no) })),
    link: submitted(link),
    isForLearners: isClassKind(kind),
    copyToClass: submitted(copyToClass),
    history: {
      loading,
      error,
      isEmpty: answer?.length === 0,
      lines: (answer ?? []).slice(0, 20).map((row) => historyLine(page, row)),
    },
  };
}

export function bindings(page: Portal) {
  // With no record found the view is null, and the second binding says whether that is because it
  // is gone.
  const record = recordOf(page, page.state.r4MatId);
  return { coverageRecord: record ? recordView(page, record) : null, coverageRecordGone: isRecordGone(page) };
}
