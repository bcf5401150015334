/*
 * Turns the wizard's draft into the values and callbacks of its dialog. `bindings` reads the draft
 * from the page's state, `dialogOf` builds the frame and the one step that is current, and the
 * other steps are null. Nothing is kept here: a callback hands its change to the page, which
 * alters the state, and the next call of `bindings` shows the result. Whether a date is at fault,
 * warned about or still to do is asked of the draft's own functions, so the screen and the refusal
 * to write follow the same rules.
 */
import { text } from '../../../common/text';
import { dayFirst, dotted } from '../../../common/words';
import { type Bound, onTick, onValue } from '../../kit/form';
import { notice } from '../../kit/notice';
import type { Portal } from '../../portal';
import { programs } from '../words';
import {
  datesLeft,
  datesToCreate,
  faultOf,
  hasSeries,
  isComplete,
  type Ledger,
  type PlannedDate,
  summaryOf,
  type Typed,
  type Wizard,
  warningsOf,
  wzSig,
} from './draft';

const stepNames = ['Thông tin lớp', 'Giáo viên & địa điểm', 'Lịch học', 'Kiểm tra & xác nhận'];
/**
 * The place in the list is the day's number in `weekdays`, so Sunday has to stay first although
 * the screen shows it last.
 */
const weekdayNames = ['CN', 'T2', 'T3', 'T4', 'T5', 'T6', 'T7'];

const dayLabel = (date: string) => text(globalThis.OEScheduleOps?.dayLabel(date));

/**
 * A change of any typed field takes the confirmation back, because the tick was given for the
 * earlier values. `also` is spread last, so what it names wins; the schedule mode uses it to drop
 * the preview.
 */
function field(page: Portal, wz: Wizard, name: keyof Typed, also: Partial<Wizard> = {}): Bound {
  return {
    value: wz[name],
    change: onValue((value) => page.wzPatch({ [name]: value, ack: false, ...also })),
  };
}

function classStep(page: Portal, wz: Wizard) {
  return {
    code: field(page, wz, 'code'),
    capacity: field(page, wz, 'capacity'),
    program: field(page, wz, 'programId'),
    programs: programs().map(({ id, name }) => ({ id, label: dotted(id, name) })),
  };
}

/**
 * The chosen room is kept by the page's picker and not in the draft. Picking one therefore has
 * only the tick to take back, and the preview goes stale through the room id that is part of the
 * signature.
 */
function teacherStep(page: Portal, wz: Wizard) {
  return {
    teachers: page.teacherSelect(wz.staffUid, (staffUid) => page.wzPatch({ staffUid, ack: false })),
    rooms: page.pkVals('', () => page.wzPatch({ ack: false })),
  };
}

/**
 * A date left out shows just that, whatever else is known of it. Otherwise a fault hides the
 * warnings, since a fault must be removed before writing while warnings need only the tick.
 */
function dateRow(page: Portal, wz: Wizard, row: PlannedDate) {
  const { date, value, contentSessionNo } = row;
  const isSkipped = Boolean(wz.skip[date]);
  const fault = faultOf(row);
  const warnings = warningsOf(wz, row).join(' · ');
  const state = fault
    ? notice(fault, 'danger')
    : warnings
      ? notice(`Cần xác nhận: ${warnings}`, 'warn')
      : notice('Sẵn sàng');
  return {
    key: date,
    when: `${dayLabel(date)} ${text(value?.slot)}`,
    content: isSkipped ? 'bỏ ngày này' : `nội dung buổi ${contentSessionNo ?? '?'}`,
    state: isSkipped ? notice('Bỏ', 'info') : state,
    action: isSkipped ? 'Dùng lại' : 'Bỏ ngày',
    toggle: () => page.wzToggleSkip(date),
  };
}

/**
 * An outdated preview stays on the screen and is marked stale instead of being emptied. It is
 * stale as soon as the signature of the present draft and room differs from the one it was made
 * for.
 */
function scheduleStep(page: Portal, wz: Wizard) {
  const { weekdays, preview } = wz;
  return {
    mode: field(page, wz, 'schedMode', { preview: null, pvKey: '' }),
    hasSeries: hasSeries(wz),
    weekdays: [1, 2, 3, 4, 5, 6, 0].map((day) => ({
      label: weekdayNames[day],
      isOn: weekdays.includes(day),
      // A day that is on is taken out and any other is appended, so `[1, 4]` becomes `[1]` after a
      // click on 4. The order of clicks may stay in the list, as the signature sorts it.
      toggle() {
        const others = weekdays.filter((other) => other !== day);
        page.markEdited();
        page.wzPatch({ weekdays: weekdays.includes(day) ? others : [...others, day], ack: false });
      },
    })),
    from: field(page, wz, 'from'),
    count: field(page, wz, 'count'),
    to: field(page, wz, 'to'),
    start: field(page, wz, 'start'),
    end: field(page, wz, 'end'),
    startNo: field(page, wz, 'startNo'),
    preview: preview && {
      summary: summaryOf(wz),
      isStale: wz.pvKey !== wzSig(wz, text(page.pkChosen('wz')?.roomId)),
      rows: preview.map((row) => dateRow(page, wz, row)),
    },
  };
}

/**
 * Goes through the planned dates and not through the ledger's entries, so a date that the writing
 * never reached has a line too.
 */
function ledgerLines(wz: Wizard, { created, classErr, capacity, capErr, sessions }: Ledger) {
  const done = notice('Xong');
  // With a reason the step was tried and refused; without one it has not been done yet, which is
  // no error.
  const failure = (reason: string | undefined, otherwise: string) =>
    reason ? notice(`Lỗi: ${reason}`, 'danger') : notice(otherwise, 'info');
  const seats = {
    skip: notice('Không đặt', 'info'),
    ok: done,
    todo: failure('', 'Chưa làm'),
    fail: failure(capErr, 'Chưa làm'),
  };
  return [
    { label: `Tạo lớp ${wz.code}`, state: created ? done : failure(classErr, 'Chưa xong') },
    { label: 'Sức chứa', state: seats[capacity] },
    ...datesToCreate(wz).map(({ date }) => {
      // A date without an entry falls to the empty object and reads as not done.
      const { ok, replay, reason } = sessions[date] ?? {};
      const made = replay ? notice('Đã có (không tạo lại)') : done;
      return { label: `Buổi ${dayFirst(date)}`, state: ok ? made : failure(reason, 'Chưa làm') };
    }),
  ];
}

/**
 * Warnings are listed for the dates still to be written, so after a partial success the list holds
 * what the next try will meet.
 */
function reviewStep(page: Portal, wz: Wizard) {
  const { code, programId, capacity, staffUid, preview, led } = wz;
  const warnings = datesLeft(wz).flatMap((row) =>
    warningsOf(wz, row).map((line) => dotted(dayLabel(row.date), line)),
  );
  const series = preview ? summaryOf(wz) : 'Chưa xem trước';
  const facts = {
    'Mã lớp': code,
    'Chương trình': programId,
    'Sức chứa': capacity.trim() || 'Chưa đặt',
    'Giáo viên': staffUid
      ? page.teacherName(staffUid)
      : 'Chưa phân công (luật hiện tại cho phép; phân công sau ở tab Giáo viên)',
    'Cơ sở · phòng': page.placeShort(page.pkChosen('wz')) || 'Chưa chọn',
    Lịch: hasSeries(wz) ? series : 'Chưa xếp lịch',
    'Trạng thái': 'Đang tuyển — sau khi tạo có thể đổi trong Sửa thông tin',
  };
  // Ticking also clears the error line, which may be the very request for the tick. A new check is
  // offered only after a try that left something of a series undone, as learners or rooms may have
  // changed since the preview.
  return {
    facts: Object.entries(facts).map(([name, value]) => ({ name, value })),
    warnings: warnings.length > 0 ? warnings : null,
    isConfirmed: wz.ack,
    confirm: onTick((ack) => page.wzPatch({ ack, err: '' })),
    ledger: led && ledgerLines(wz, led),
    canCheckAgain: led !== null && hasSeries(wz) && !isComplete(wz),
  };
}

function outcomeOf(wz: Wizard) {
  return isComplete(wz)
    ? notice(`Đã tạo lớp ${wz.code} và mọi phần đã chọn.`)
    : notice(
        'CHƯA hoàn tất — phần lỗi / chưa làm ở trên; “Thử lại phần chưa xong” không tạo lại lớp / buổi đã có.',
        'warn',
      );
}

/**
 * Steps count from 1 and `stepNames` from 0: at step 2 the title takes entry 1 and the first two
 * marks are on. While writing runs, the commit button stays with other words and the outcome
 * waits. A ledger removes the way back and turns the button into a retry.
 */
function dialogOf(page: Portal, wz: Wizard) {
  const { step, led, err } = wz;
  const { wzBusy: busy } = page.state;
  const commitLabel = led ? 'Thử lại phần chưa xong' : 'Xác nhận tạo lớp';
  return {
    marks: stepNames.map((_, place) => ({ isOn: place < step })),
    title: `Bước ${step}/4 · ${stepNames[step - 1]}`,
    classStep: step === 1 ? classStep(page, wz) : null,
    teacherStep: step === 2 ? teacherStep(page, wz) : null,
    scheduleStep: step === 3 ? scheduleStep(page, wz) : null,
    reviewStep: step === 4 ? reviewStep(page, wz) : null,
    err,
    busy,
    outcome: led && !busy ? outcomeOf(wz) : null,
    canGoBack: step > 1 && !led,
    canCommit: step === 4 && (busy || !isComplete(wz)),
    commitLabel: busy ? 'Đang ghi…' : commitLabel,
    openStyle: led?.created && !busy && (isComplete(wz) ? 'lms-btn-navy' : 'lms-btn-line'),
    back: () => page.wzBack(),
    next: () => page.wzNext(),
    check: () => page.wzPreview(),
    commit: () => page.wzCommit(),
    openClass({ detail }: UIEvent) {
      // It appears where the confirmation stood, perhaps between the two halves of a double click.
      if (detail > 1) return;
      // Closing sets the state's `wz` to null, but the code is read from the draft this dialog was
      // built with.
      page.closeModal('done');
      page.openClassWorkspace(wz.code);
    },
  };
}

export const shows = (page: Portal): boolean => page.state.modal === 'classWizard';

/**
 * Null while no wizard is open.
 */
export function bindings(page: Portal) {
  const { wz } = page.state;
  return { wizard: wz && dialogOf(page, wz) };
}
