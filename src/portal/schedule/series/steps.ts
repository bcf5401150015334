/** A series is filled in, previewed date by date, and then created one session after another. */
import { newId } from '../../../common/id';
import { isUnsure } from '../../../common/outcome';
import { text } from '../../../common/text';
import type { DataOperations } from '../../../provider/contract';
import { numberTaken, sessionsWithNumber } from '../../kit/class-sessions';
import { begin, causeOf, load, type Still, tellsAll } from '../../kit/load';
import { reveal } from '../../kit/reveal';
import { isRunning, saveEach } from '../../kit/save';
import type { Portal } from '../../portal';
import { chosenPlace, classCode, writeError } from '../draft';
import {
  hoursOf,
  learnerCheck,
  type Preview,
  plannedDates,
  type Result,
  refusalOf,
  roomNow,
  type Series,
  tallyOf,
} from './plan';

interface State {
  readonly ser: Series | null;
  readonly serBusy: boolean;
}

export const state: State = { ser: null, serBusy: false };

export const fields = { _serReq: 0 };

type Change = (now: Series) => Partial<Series>;

function patch(page: Portal, change: Change, then?: () => void): void {
  page.setState(({ ser }) => ({ ser: ser && { ...ser, ...change(ser) } }), then);
}

function patchPreview(page: Portal, change: Partial<Preview>): void {
  patch(page, ({ preview }) => ({ preview: preview && { ...preview, ...change } }));
}

const refuse = (page: Portal, error: string) => patch(page, () => ({ error, isReading: false }));

export const methods = {
  serOpen(this: Portal, classId = ''): void {
    const from = globalThis.OEScheduleOps?.todayVn() ?? '';
    const blank = { to: '', count: '', staffUid: '', room: '', startNo: '' };
    const ser: Series = {
      draft: { ...blank, classId, from, start: '18:00', end: '19:30' },
      weekdays: [],
      skip: {},
      preview: null,
      isReading: false,
      error: '',
      notice: '',
      ...nothingCreated(),
    };
    this._serReq += 1;
    this.setState({ ...this.resetPickStaff(), ser, schedNotice: null });
    this.pkOpen('ser');
    this.readCurriculum(this.classOf(classId)?.programId);
    this.openModal('series', undefined, classId ? '' : 'oe-open-series');
  },

  /** A change of the form: the preview goes, also one that is still being read. */
  serPatch(this: Portal, change: Change): void {
    if (isRunning(this, 'serBusy')) return;
    this._serReq += 1;
    patch(this, (now) => {
      const { draft = now.draft, ...changed } = change(now);
      const isOtherClass = classCode(draft.classId) !== classCode(now.draft.classId);
      const dropped = { preview: null, isReading: false, error: '', notice: '' };
      return { ...changed, draft, ...dropped, ...(isOtherClass && nothingCreated()) };
    });
  },

  async serPreview(this: Portal): Promise<void> {
    const { ser } = this.state;
    if (!ser || this.modalBusy()) return;
    const still = begin(this, '_serReq');
    patch(this, () => ({ isReading: true, error: '' }));
    await load(still, (data) => readPreview(this, data, ser), {
      done: (preview) => {
        if (typeof preview === 'string') return refuse(this, preview);
        patch(
          this,
          () => ({ preview, isReading: false }),
          () => reveal('oe-ser-summary'),
        );
        serStudentCheck(this, ser, preview, still);
      },
      failed: (error) => refuse(this, `Không đọc được lịch để kiểm trùng: ${causeOf(error)}`),
    });
  },

  /** The lessons' numbers close up over the dates that remain. */
  serToggleSkip(this: Portal, date: string): void {
    if (this.modalBusy()) return;
    this.markEdited();
    patch(this, (now) => {
      const { preview } = now;
      if (!preview) return {};
      const skip = { ...now.skip, [date]: !now.skip[date] };
      const all = preview.dates.map((planned) => planned.date);
      const dates = plannedDates(this, { ...now, skip }, all, preview);
      return { skip, preview: { ...preview, dates }, error: '' };
    });
  },

  serAcknowledge(this: Portal, ackStudents: boolean): void {
    patchPreview(this, { ackStudents });
    patch(this, () => ({ error: '' }));
  },

  async serCreate(this: Portal): Promise<void> {
    const { ser } = this.state;
    const rules = globalThis.OEScheduleOps;
    if (!rules || !ser?.preview || this.modalBusy()) return;
    const { draft, preview, key } = ser;
    const refusal = refusalOf(this, ser, preview);
    const { wanted, open } = tallyOf(ser, preview);
    if (refusal || wanted.length === 0) return refuse(this, refusal);
    const { start, end, staffUid } = draft;
    const shared = { classId: classCode(draft.classId), start, end, staffUid, seriesId: key };
    let isUnclear = false;
    let taken: readonly number[] | undefined;
    const note = (date: string, result: Result) =>
      patch(this, ({ results }) => ({ results: { ...results, [date]: result } }));
    const tally = await saveEach(this, {
      busy: 'serBusy',
      rows: open.map(({ date, contentSessionNo }) => ({
        ...shared,
        ...chosenPlace(this, 'ser', draft.room),
        date,
        contentSessionNo,
        opId: rules.seriesOpId(key, date),
        ackClash: learnerCheck(preview, date)?.key ?? '',
        sessionId: '',
      })),
      keyOf: ({ date }) => `${key}:${date}`,
      started: () => patch(this, () => ({ error: '', notice: '' })),
      // A colleague may have planned the same class since the preview, or called off what a lost answer has left.
      changes: async (data, { classId, contentSessionNo: no, sessionId }, isWritten) => {
        const { status } = (isWritten && (await data.sessionById(sessionId))) || {};
        if (status === 'cancelled') return [{ label: 'Trạng thái', stored: rules.statusLabel(status) }];
        taken ??= await numbersOfOthers(data, classId, key);
        if (no !== null && taken.includes(no)) throw new Error(numberTaken(no));
        return [];
      },
      corrects: (session, stored) => ({ ...session, sessionId: text(stored.id) }),
      async ask(data, { sessionId, ...session }, { opId }) {
        if (!sessionId) return data.sessionCreate(session);
        const moved = await data.sessionMove({ ...session, roomId: session.roomId ?? '', sessionId, opId });
        await data.sessionSetContent(sessionId, Number(session.contentSessionNo), `${opId}n`);
        return moved;
      },
      done: ({ date, contentSessionNo: no }, { idempotent }) =>
        note(date, { ok: true, replay: Boolean(idempotent), slot: `${start}–${end}`, no }),
      failed: ({ date }, error) => {
        isUnclear ||= isUnsure(error);
        note(date, { ok: false, reason: failureOf(this, error) });
      },
    });
    if (!tally) return;
    const { length: failed } = tally.failed;
    const said = `Đã tạo / xác nhận ${wanted.length - failed}/${wanted.length} buổi.`;
    const rest = ` ${failed} buổi ${isUnclear ? 'chưa rõ đã tạo hay chưa' : 'chưa tạo'} — xem lý do từng dòng; bấm “Tạo tiếp” sẽ không tạo lại buổi đã có.`;
    patch(
      this,
      () => ({ notice: failed > 0 ? said + rest : said }),
      () => reveal('oe-ser-notice'),
    );
    if (failed === 0) this.markClean();
    this.loadSessions('a write');
  },
};

export const busy = ({ state: { ser } }: Portal): boolean => ser?.isReading ?? false;

const nothingCreated = () => ({ results: {}, key: newId('s', 4) });

function failureOf(page: Portal, error: unknown): string {
  if (tellsAll(error)) return writeError(error);
  const reason = page.clashOf(error)
    ? 'Lịch học viên đã đổi so với lúc xem trước — Xem trước lại rồi xác nhận.'
    : writeError(error);
  return `Chưa tạo: ${reason}`;
}

/** A date of this very series whose answer was lost is not in its own way: sending it again confirms it. */
async function numbersOfOthers(data: DataOperations, classId: string, key: string): Promise<number[]> {
  const sessions = await sessionsWithNumber(data, classId);
  return sessions
    .filter(({ seriesId }) => seriesId !== key)
    .map(({ contentSessionNo }) => Number(contentSessionNo));
}

/** Answers the preview, or why the form allows none. */
async function readPreview(page: Portal, data: DataOperations, series: Series): Promise<Preview | string> {
  const rules = globalThis.OEScheduleOps;
  const { draft, weekdays, key } = series;
  const classId = classCode(draft.classId);
  const cls = classId && (page.classOf(classId) ?? (await page.fetchClass(classId)));
  if (!rules || !cls) return 'Chọn lớp có trong danh sách.';
  if (!/^\d+$/.test(draft.startNo))
    return 'Chọn buổi nội dung bắt đầu (số buổi theo lộ trình) — không suy từ lịch cũ.';
  const { error, dates, capped = false } = rules.seriesDates({ ...draft, weekdays });
  const [first, last] = [dates[0], dates.at(-1)];
  if (!first || !last) return error || 'Khoảng ngày không có buổi nào đúng thứ đã chọn.';

  const [read, taken] = await Promise.all([
    data.listSessionsRange(first, last, []),
    numbersOfOthers(data, classId, key),
    page.readCurriculum(cls.programId),
  ]);
  const existing = read.filter(({ status, seriesId }) => status !== 'cancelled' && seriesId !== key);
  return {
    dates: plannedDates(page, series, dates, { existing, taken }),
    existing,
    taken,
    capped,
    previewRoom: roomNow(page, series),
    hours: hoursOf(series),
    learners: null,
    learnersError: '',
    ackStudents: false,
  };
}

/** Dates that are left out are checked too, since they can be taken back without another preview. */
function serStudentCheck(page: Portal, { draft }: Series, { dates }: Preview, still: Still): void {
  const { start, end, room } = draft;
  const times = dates.filter(({ value }) => value).map(({ date }) => ({ date, start, end }));
  if (times.length === 0) return;
  const roomId = page.pkChosen('ser')?.roomId;
  const place = roomId ? { roomId } : { room };
  load(still, (data) => data.sessionStudentPreview(classCode(draft.classId), times, '', place), {
    done: ({ items }) => patchPreview(page, { learners: items }),
    failed: (error) =>
      patchPreview(page, {
        learnersError: `Chưa kiểm được lịch học viên (chưa phải “không trùng”): ${causeOf(error)}`,
      }),
  });
}
