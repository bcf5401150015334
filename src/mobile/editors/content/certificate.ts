/** The life of a certificate in the office: a draft, its file, its publication, its revocation. */

import { hhmm } from '../../../common/clock';
import { toldApart } from '../../../common/lists';
import { entryOf, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { randomUuid } from '../../../common/uuid';
import { vietnamTime } from '../../../common/vietnam-time';
import { dayFirst } from '../../../common/words';
import type { CertificateHistory, CertificateRow, Roster } from '../../../provider/contract';
import type { CertificateEvent } from '../../../records';
import { type Choice, ownChoice } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import {
  attachmentLimit,
  type ClassesVisit,
  isShared,
  loaded,
  refuse,
  requireFilled,
  type Saved,
  type Saving,
} from '../editor';
import { card, dotted, heading, stacked } from '../parts/blocks';
import { deviceTime, fact, field, fileField, form, note, replacing, select, textArea } from '../parts/form';
import { certificateFileButton } from './certificate-list';
import { classChooser } from './class-choice';

/**
 * Looked up at each call, so that importing this module does not require the rules to be loaded
 * yet.
 */
const rules = () => loaded(globalThis.OECertOps);

/** Each form has an operation id of its own, so that a retry after a lost answer writes nothing twice. */
function contextOf(id: string, classId: unknown): Unread {
  return { id, classId, opId: `mobile-${randomUuid()}` };
}

/**
 * Shows a bare details form for a new certificate and, for a stored one, the forms its state
 * allows, followed by its history. Whether details and file may change is asked of the rules.
 */
export async function certificateScreen({ read, classes, params }: ClassesVisit): Promise<Html> {
  const stored = params.id
    ? ((await read('listCertificates', {})).find(({ id }) => id === params.id) ??
      refuse('Chứng nhận không còn tồn tại.'))
    : undefined;
  // The stored certificate's class wins over the one in the route, and the first class is the last
  // resort. Only when none of the three gives an id is the screen refused.
  const classId =
    text(stored?.classId || params.classId || classes[0]?.id) || refuse('Chưa có lớp để tạo chứng nhận.');
  const roster = await read('roster', classId);
  const head = card([
    heading(own(stored?.title, 'Tạo chứng nhận')),
    html`<p>${dotted(`Lớp ${classId}`, stored ? rules().stateLabel(stored) : '')}</p>`,
    note('Đính kèm PDF hoặc ảnh đã có. Không tự cấp chứng nhận từ điểm hoặc tiến độ học tập.'),
  ]);
  // A new certificate has only the details form, with a choice among the class's current learners.
  // The file and publication forms need a stored id, so they appear after the first save.
  if (!stored) {
    const learners = toldApart(roster.current).map(({ uid, name }) => ownChoice(uid, name));
    const recipient = select('Học viên', 'studentUid', learners, params.studentUid);
    return html`${head}${detailsForm(classId, recipient)}${classChooser(classes, 'certificateEdit')}`;
  }
  // A draft can be published, and a published or legacy certificate can be revoked; a revoked one
  // gets neither form.
  const state = rules().statusOf(stored);
  return html`${head}
    ${rules().canEdit(stored) ? detailsForm(classId, fixedRecipient(stored, roster), stored) : ''}
    ${stored.filePath ? fileCard(stored) : ''}
    ${rules().canAttach(stored) ? fileForm(stored) : ''}
    ${state === 'draft' ? publicationForm(stored) : ''}
    ${state === 'published' || state === 'legacy' ? revocationForm(stored) : ''}
    ${historyCard(await read('certHistory', stored.id))}`;
}

/**
 * Searches the whole roster and not just the current learners, so a recipient who has left the
 * class is still named. The hidden input has the same name as the select of a new certificate,
 * which lets saveCertificate read studentUid in one way for both.
 */
function fixedRecipient({ studentUid }: CertificateRow, { all }: Roster): Html {
  const name = all.find(({ uid }) => uid === studentUid)?.name;
  return html`<p><span>Học viên</span>: <b>${own(name, 'Học viên')}</b> (không đổi người nhận)</p>
    <input type="hidden" name="studentUid" value="${studentUid}">`;
}

/**
 * Serves both cases: without a stored certificate the id is empty, the date is today by the
 * device's clock, and the state is worded as a draft. Only the first ten characters of the device
 * time are used, the date without the hour.
 */
function detailsForm(classId: string, recipient: Html, stored?: CertificateRow): Html {
  const kinds = rules().KINDS.map((kind): Choice => [kind, kind]);
  // The portal takes any words for a kind; saving a new title must not change them.
  const kept =
    stored?.kind && !kinds.some(([kind]) => kind === stored.kind)
      ? [ownChoice(stored.kind, stored.kind)]
      : [];
  return form(
    'certificateSave',
    contextOf(stored?.id ?? '', classId),
    [
      field('Tên chứng nhận', 'title', stored?.title),
      recipient,
      select('Loại chứng nhận', 'kind', [...kinds, ...kept], stored?.kind),
      field(
        'Ngày cấp',
        'issuedAt',
        stored ? rules().msToDate(stored.issuedAtMs) : deviceTime(Date.now()).slice(0, 10),
        'date',
      ),
      textArea('Ghi chú', 'note', stored?.note),
      fact('Trạng thái', 'state', rules().stateLabel(stored ?? { status: 'draft' })),
      fact('Tệp chứng nhận', 'version', stored?.fileVersion ? `Phiên bản ${stored.fileVersion}` : ''),
    ],
    stored?.status === 'published' ? 'Lưu thông tin chứng nhận' : 'Lưu chứng nhận nháp',
  );
}

function fileCard({ id, fileName, fileVersion }: CertificateRow): Html {
  const title = stacked(own(fileName, 'Tệp chứng nhận'), `Phiên bản ${fileVersion || 1}`);
  return card([html`<p>${title}</p>`, certificateFileButton(id)]);
}

/**
 * The version the new file will have is fixed when the form is drawn: a stored version 2 gives 3,
 * and no version gives 1. attachCertificateFile sends that number unchanged, so it reflects what
 * the user saw and not what is stored by then.
 */
function fileForm({ id, classId, status, fileName, fileVersion }: CertificateRow): Html {
  const warning =
    status === 'published'
      ? html`<span>Chứng nhận đang công bố: lưu tệp mới sẽ thay bản đang hiển thị cho học viên và phụ huynh.</span> `
      : '';
  const place = isShared()
    ? 'Tệp nhỏ lưu vào demo chung; không phải dữ liệu học tập thật.'
    : 'Chỉ lưu trên thiết bị trong bản demo.';
  return form(
    'certificateFile',
    { ...contextOf(id, classId), version: Number(fileVersion ?? 0) + 1 },
    [
      fileField(`Tệp PDF hoặc ảnh (tối đa ${attachmentLimit()})`, replacing(fileName)),
      note([warning, place]),
    ],
    fileVersion ? 'Thay tệp chứng nhận' : 'Lưu tệp chứng nhận',
  );
}

/**
 * Has no field to fill in; the context alone tells publishCertificate which certificate is meant.
 */
function publicationForm({ id, classId }: CertificateRow): Html {
  const body = html`<p>Công bố cho học viên và phụ huynh được duyệt sau khi kiểm tệp.</p>`;
  return form('certificatePublish', contextOf(id, classId), body, 'Công bố chứng nhận');
}

/**
 * The reason entered here is required by revokeCertificate and comes back in the history card.
 */
function revocationForm({ id, classId }: CertificateRow): Html {
  const body = textArea('Lý do thu hồi (chỉ quản trị thấy)', 'reason', '');
  return form('certificateRevoke', contextOf(id, classId), body, 'Thu hồi chứng nhận');
}

/**
 * Lines keep the order in which the provider gives them. The reason for a revocation stands apart,
 * below the events.
 */
function historyCard({ history, revokeReason }: CertificateHistory): Html {
  return card([
    heading('Lịch sử quản trị'),
    history.map(historyLine),
    revokeReason ? html`<p><b>Lý do thu hồi:</b> ${own(revokeReason)}</p>` : '',
  ]);
}

/**
 * Keyed by the event's action code; historyLine uses a general phrase for a code that is not here.
 */
const eventLabels = {
  create: 'Tạo nháp',
  edit: 'Sửa thông tin',
  file: 'Tải tệp',
  replaceFile: 'Thay tệp',
  publish: 'Công bố',
  revoke: 'Thu hồi',
};

/** Unlike the rules' line for the portal, which prints the time as it is stored. */
function historyLine({ action, version, reason, at }: Partial<CertificateEvent>): Html {
  // Everything after the label is optional: an event without a version, reason or time passes an
  // empty text for that part.
  return note(
    stacked(
      html`<b class="certificate-event">${entryOf(eventLabels, action) ?? 'Thay đổi chứng nhận'}</b>`,
      version ? `bản tệp v${version}` : '',
      reason ? html`lý do: ${own(reason)}` : '',
      at ? momentOf(at) : '',
    ),
  );
}

function momentOf(at: string): string {
  // The stored text is parsed to milliseconds first. If no date comes out of the conversion, the
  // line says the moment is unknown instead of printing a broken time.
  const { date, minute } = vietnamTime(Date.parse(at));
  return date ? `${dayFirst(date)} ${hhmm(minute)} (giờ Việt Nam)` : 'Chưa rõ thời điểm';
}

/**
 * Takes the operation id from the form's context and never makes a new one here: a second attempt
 * from the same form must repeat the same id to be recognised as the same operation.
 */
function stepOf({ context }: Saving) {
  return { certId: text(context.id), opId: text(context.opId) };
}

/**
 * Creates or updates, depending on whether the context has an id. The class comes from the context
 * and not from a field, so it stays the one whose roster supplied the recipient.
 */
export async function saveCertificate(saving: Saving): Promise<Saved> {
  const { write, context, value } = saving;
  const { certId, opId } = stepOf(saving);
  const certificate = {
    ...(certId ? { certId } : {}),
    classId: text(context.classId),
    studentUid: value('studentUid'),
    title: value('title'),
    kind: value('kind'),
    issuedAt: value('issuedAt'),
    note: value('note'),
    demo: true,
    opId,
  };
  // The rules only judge the certificate here. What is written is the object built above, not
  // anything the check returns.
  const checked = rules().normalize(certificate);
  if (!checked.ok) refuse(checked.reason);
  // The id of the answer leads to the certificate's own screen, which for a new one is where its
  // file can then be added.
  const { certId: id } = await write('certSave', certificate);
  return { message: 'Đã lưu chứng nhận.', route: { screen: 'certificateEdit', params: { id } } };
}

/**
 * Three steps in a fixed order: check the file, upload it, then attach the returned path to the
 * certificate. A refused file is never uploaded, and a failed upload leaves the certificate as it
 * was.
 */
export async function attachCertificateFile(saving: Saving): Promise<Saved> {
  // With no file chosen, an empty one of size 0 and no type goes through the same check, so the
  // rules' own reason is shown at the field.
  const file = saving.file('file') ?? new File([], '');
  const checked = rules().checkFile({ contentType: file.type, size: file.size });
  if (!checked.ok) refuse(checked.reason, 'file');
  const step = stepOf(saving);
  // Not a write of its own: a file that nothing is attached to changes no certificate.
  const uploadPath = await saving.read('certUpload', step.certId, file);
  // This write is what changes the certificate. It carries the form's operation id, while the
  // upload before it does not.
  await saving.write('certAttach', {
    ...step,
    version: Number(saving.context.version),
    uploadPath,
    fileName: file.name,
  });
  return 'Đã đính kèm tệp chứng nhận.';
}

export async function publishCertificate(saving: Saving): Promise<Saved> {
  await saving.write('certPublish', stepOf(saving));
  return 'Đã công bố chứng nhận.';
}

/**
 * The reason is checked before the write, so an empty one leaves the certificate untouched.
 */
export async function revokeCertificate(saving: Saving): Promise<Saved> {
  requireFilled(saving, ['reason'], 'Nhập lý do thu hồi.');
  await saving.write('certRevoke', { ...stepOf(saving), reason: saving.value('reason') });
  return 'Đã thu hồi chứng nhận.';
}
