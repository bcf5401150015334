import { toldApart } from '../../../common/lists';
import { dotted } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { AttendanceEdit, Session } from '../../../records';
import { onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Dropped, Feature, Pages, Patch, Portal } from '../../portal';
import { rosterHeadline } from '../class-context';
import { gvAttendHist, linkOf, notBegun, otherDay, rollOf, scheduleLink, writeGate } from './records';
import { noticeOf, type Roll, saveMarks } from './save-marks';
import { baseAfter, enteredAfter, hasInput, markLabel, marks, type Sheet, tallyOf } from './sheet';

type Entered = Pick<Sheet, 'attend' | 'gvAttNote'>;

/** The lesson of a sheet, by its `gvLogKey`, and its day. */
interface SheetOf {
  readonly key: string;
  readonly gvAttDay: Session['id'];
}

interface State extends Sheet {
  /** The dated session that it was entered for, once that is known: another one may have the same `gvLogKey`. */
  readonly gvAttDay: Session['id'];
  /** What was entered for other sessions and not saved: it waits for the return. */
  readonly gvAttKept: readonly (Sheet & SheetOf)[];
  readonly gvAttNotice: Notice | null;
  readonly gvAttBusy: boolean;
}

const nothing: Entered = { attend: {}, gvAttNote: {} };

export const state: State = {
  ...nothing,
  gvAttBase: {},
  gvAttDay: '',
  gvAttKept: [],
  gvAttNotice: null,
  gvAttBusy: false,
};

/** When a mark or comment was last entered. */
export const fields = { _enteredAt: 0 };

export const pages: Pages = ['gvSession'];
export const shows = (page: Portal): boolean => page.state.gvTab === 'attend' && !otherDay(page);

export const pageInput: Feature['pageInput'] = {
  isUnsaved: (page) => page.gvAttendanceDirty(),
  isSaving: ({ state: now }) => now.gvAttBusy,
  discarded: () => ({ ...nothing, gvAttKept: [] }),
};

export function classesAllowed({ state: now }: Portal, allowed: readonly string[]): Dropped {
  const isAllowed = (key: string) => allowed.some((classId) => key.startsWith(`${classId}_`));
  const gvAttKept = now.gvAttKept.filter(({ key }) => isAllowed(key));
  // The class's page shows the marks of the session that was open last.
  const last = !isAllowed(now.gvLogKey) && { ...nothing, gvAttBase: {}, gvLog: null, gvLogKey: '' };
  return { patch: { gvAttKept, ...last } };
}

/** Each learner as the teacher marks them. */
const rowsOf = (page: Portal) => toldApart(rollOf(page));

/** What was entered and not saved, the open lesson's first. */
export function unsavedSheets(now: Portal['state']): readonly (Sheet & SheetOf)[] {
  const { gvLogKey: key, gvAttDay, attend, gvAttNote, gvAttBase, gvAttKept } = now;
  return [...(hasInput(now) ? [{ key, gvAttDay, attend, gvAttNote, gvAttBase }] : []), ...gvAttKept];
}

function enter(page: Portal, change: (now: Entered) => Partial<Entered>): void {
  page._enteredAt = Date.now();
  page.setState((now) => ({ ...change(now), gvAttNotice: null }));
}

const unlinked = 'Chọn “Buổi lịch đã dạy” ở thanh trên trước khi lưu.';

export const methods = {
  gvAttendanceDirty(this: Portal): boolean {
    return unsavedSheets(this.state).length > 0;
  },

  /** Another session comes into view: its own entries in the place of the last one's. */
  gvAttendanceOf(this: Portal, wanted: string): Patch {
    const { gvSessWant } = this.state;
    const all = unsavedSheets(this.state);
    const isOwn = (day: Session['id']) => !day || !gvSessWant || day === gvSessWant;
    const own = all.find((sheet) => sheet.key === wanted && isOwn(sheet.gvAttDay));
    const { key: _, ...entered } = own ?? { key: '', ...nothing };
    return {
      ...entered,
      gvAttDay: gvSessWant || own?.gvAttDay || '',
      gvAttKept: all.filter((sheet) => sheet !== own),
    };
  },

  async onGvAttSave(this: Portal): Promise<void> {
    const lines = rowsOf(this).filter(({ isChanged }) => isChanged);
    if (lines.length === 0) return;
    const tell = (gvAttNotice: Notice | null) => this.setState({ gvAttNotice });
    const gate = writeGate(this, {
      unread: 'Chưa tải xong điểm danh hiện hành — không lưu để tránh ghi đè.',
      unlinked,
    });
    if (!gate.session) {
      tell(notice(gate.refusal, 'danger'));
      if (gate.refusal.startsWith(unlinked)) document.getElementById('oe-gv-sess')?.focus();
      return;
    }
    const { gvAttBase: base, gvLogKey, gvAttDay } = this.state;
    const { classId, sessionNo } = gate.session;
    const roll: Roll = { ...gate, lines, base };
    // By then another lesson's sheet may stand there.
    const tellOutcome = (told: Notice) => {
      const lesson = this.state.gvLogKey === gvLogKey ? '' : `${classId} · Buổi ${sessionNo}: `;
      tell({ ...told, text: lesson + told.text });
    };
    await save(this, {
      busy: 'gvAttBusy',
      // The log's dialog has nothing to do with it, and may close meanwhile.
      inBackground: true,
      content: roll,
      ask: (data, said) => {
        tell(null);
        return saveMarks(this, data, said);
      },
      done: (outcome) => {
        showStored(this, { key: gvLogKey, gvAttDay }, outcome);
        this.dropOpsData();
        tellOutcome(noticeOf(outcome));
      },
      failed: (error) => tellOutcome(notice(reasonOf(error, 'Chưa lưu được điểm danh.'), 'danger')),
    });
  },
};

function showStored(
  page: Portal,
  sent: SheetOf,
  { saved, failed, records }: Awaited<ReturnType<typeof saveMarks>>,
): void {
  const isSent = ({ key, gvAttDay }: SheetOf) => key === sent.key && gvAttDay === sent.gvAttDay;
  if (!isSent({ ...page.state, key: page.state.gvLogKey })) {
    const settled = (sheet: Sheet & SheetOf) =>
      isSent(sheet) ? { ...sheet, ...enteredAfter(sheet, saved) } : sheet;
    page.setState(({ gvAttKept }) => ({ gvAttKept: gvAttKept.map(settled).filter(hasInput) }));
    return;
  }
  if (!records) return;
  const told = failed.filter(({ theirs }) => theirs).map(({ line }) => line.uid);
  page.setState((now) => {
    const entered = enteredAfter(now, saved);
    return {
      ...entered,
      gvAttBase: baseAfter({ ...now, ...entered }, records, told),
      gvSessLinked: now.gvSessLinked || linkOf(records),
    };
  });
  gvAttendHist(page).reload();
}

export function bindings(page: Portal) {
  const { gvAttBusy: busy, gvAttNotice, gvClass, rosterReadError } = page.state;
  const sheet = rowsOf(page);
  const { marked, total, changed } = tallyOf(sheet);
  const edits = gvAttendHist(page);
  const rows = sheet.map((row) => ({
    ...row,
    marks: marks.map((key) => ({
      key,
      label: markLabel(key),
      isPressed: key === row.status,
      pick: () => enter(page, ({ attend }) => ({ attend: { ...attend, [row.uid]: key } })),
    })),
    type: onValue((note) =>
      enter(page, ({ gvAttNote }) => ({ gvAttNote: { ...gvAttNote, [row.uid]: note } })),
    ),
    lastEdit: editLine(page, edits.error ? undefined : edits.answer?.get(row.uid)),
  }));
  const unsaved = changed ? ` · ${changed} thay đổi chưa lưu` : '';
  return {
    rollCall: {
      rows,
      onKey: followArrow,
      summary: total ? `${marked}/${total} đã điểm danh${unsaved}` : '',
      noRows: rows.length > 0 || rosterReadError ? '' : rosterHeadline(page).note,
      rosterError: rosterReadError ? rosterHeadline(page).note : '',
      retryRoster: () => page.loadClassRoster(gvClass),
      notice: gvAttNotice ?? standingNotice(page, changed),
      busy,
      isOff: busy || changed === 0,
      saveLabel: changed ? `Lưu điểm danh (${changed})` : 'Lưu điểm danh',
      save: () => page.onGvAttSave(),
    },
  };
}

/** Up and down lead to the same mark, or the comment, of the next learner: Tab alone takes five presses for each. */
function followArrow(event: KeyboardEvent): void {
  const { key, target, isComposing } = event;
  if ((key !== 'ArrowDown' && key !== 'ArrowUp') || isComposing || !(target instanceof HTMLElement)) return;
  const row = target.closest('li');
  const neighbour = key === 'ArrowDown' ? row?.nextElementSibling : row?.previousElementSibling;
  const { mark } = target.dataset;
  const next = neighbour?.querySelector<HTMLElement>(mark ? `[data-mark="${mark}"]` : 'input');
  if (!next) return;
  event.preventDefault();
  next.focus();
}

function standingNotice(page: Portal, changed: number): Notice {
  if (changed) return notice('Có thay đổi chưa lưu — Back sẽ hỏi trước khi bỏ nháp.', 'warn');
  const { isMissing, isEarly } = scheduleLink(page);
  const missing = isEarly ? notBegun : unlinked;
  return notice(isMissing ? missing : 'Chỉ lưu điểm danh — nhật ký buổi không bị thay đổi.', 'info');
}

function editLine(page: Portal, edit: Row<AttendanceEdit> | undefined): string {
  if (!edit) return '';
  const mark = globalThis.OEProgressOps?.statusLabel(edit.nextStatus) || edit.nextStatus;
  const editor = edit.byUid && (page.personName(edit.byUid) || 'giáo viên');
  return `Sửa gần nhất: ${dotted(mark, editor, page.dayLabel(edit.at))}`;
}
