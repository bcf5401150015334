/** The roll call while it is taken and saved. It is written learner by learner, so a save can end half-way. */
import { fields, list } from '../../../common/record';
import { text } from '../../../common/text';
import { messageOf } from '../../ui/notice';
import { refuse, type Saved, type Saving } from '../editor';
import { afterReset } from '../engine/file-labels';
import { lessonKeyOf } from './lesson';
import { tally } from './roll-call';

const rows = '[data-attendance-row]';

type Mark = Readonly<{ status: string; note: string }>;

/** For each form, each learner's mark as it was last written. A freshly painted form knows of none. */
const written = new WeakMap<HTMLFormElement, Map<string, string>>();

const keyOf = ({ status, note }: Mark) => JSON.stringify([status, note]);
const rowsOf = (form: HTMLFormElement) => [...form.querySelectorAll<HTMLElement>(rows)];

function isWritten(form: HTMLFormElement, uid: string, mark: Mark): boolean {
  return written.get(form)?.get(uid) === keyOf(mark);
}

function markIn(row: HTMLElement): Mark {
  return { status: text(row.querySelector('select')?.value), note: text(row.querySelector('input')?.value) };
}

function say(row: HTMLElement | undefined, words: string): void {
  row?.querySelector('[data-attendance-save]')?.replaceChildren(words);
}

function relabel(form: HTMLFormElement, row: HTMLElement): void {
  say(row, isWritten(form, text(row.dataset.attendanceRow), markIn(row)) ? 'Đã lưu' : 'Chưa lưu thay đổi');
}

function recount(form: HTMLFormElement): void {
  const chosen = rowsOf(form).map((row) => {
    const { status } = markIn(row);
    for (const button of row.querySelectorAll<HTMLElement>('[data-attendance-choice]')) {
      button.ariaPressed = String(button.dataset.attendanceChoice === status);
    }
    return status;
  });
  for (const [counter, figure] of Object.entries(tally(chosen))) {
    form.querySelector(`[data-attendance-${counter}]`)?.replaceChildren(figure);
  }
}

export function listenToRollCall(app: HTMLElement): void {
  function onEdit({ target }: Event): void {
    const row = target instanceof Element ? target.closest<HTMLElement>(rows) : null;
    const form = row?.closest('form');
    if (!row || !form) return;
    recount(form);
    relabel(form, row);
  }
  app.addEventListener('input', onEdit);
  app.addEventListener('change', onEdit);
  app.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest<HTMLElement>('[data-attendance-choice]') : null;
    const select = button?.closest(rows)?.querySelector('select');
    // Disabled for the whole of a save, whereas the buttons are free again between its writes.
    if (!button || !select || select.disabled) return;
    select.value = text(button.dataset.attendanceChoice);
    select.dispatchEvent(new Event('change', { bubbles: true }));
  });
  afterReset(app, recount);
}

export async function saveRollCall(saving: Saving, form: HTMLFormElement): Promise<Saved> {
  const { classId, no, sessionId } = lessonKeyOf(saving);
  const shown = rowsOf(form);
  const entries = list(saving.context.uids).map((uid, index) => ({
    uid: text(uid),
    row: shown[index],
    field: `status-${index}`,
    mark: { status: saving.asTyped(`status-${index}`), note: saving.asTyped(`note-${index}`) },
  }));
  if (entries.length === 0) refuse('Lớp chưa có học viên để điểm danh.');
  const unmarked = entries.find(({ mark }) => !mark.status);
  if (unmarked) refuse('Chọn trạng thái cho tất cả học viên trước khi lưu.', unmarked.field);

  const memory = written.get(form) ?? new Map<string, string>();
  written.set(form, memory);
  const unwritten = () => entries.filter(({ uid, mark }) => !isWritten(form, uid, mark));
  try {
    for (const { uid, row, mark } of unwritten()) {
      say(row, 'Đang lưu…');
      await saving.write('saveAttendance', classId, no, uid, { sessionId, ...mark });
      memory.set(uid, keyOf(mark));
      say(row, 'Đã lưu');
    }
  } catch (error) {
    for (const row of shown) relabel(form, row);
    const { code } = fields(error);
    // The engine takes in what a colleague has written, and goes on.
    if (code === 'shared-conflict') throw error;
    const left = unwritten();
    const done = entries.length - left.length;
    if (code === 'unconfirmed') {
      say(left[0]?.row, 'Chưa rõ đã lưu hay chưa');
      refuse(done > 0 ? `Đã lưu ${done}/${entries.length} học viên. ${messageOf(error)}` : messageOf(error));
    }
    refuse(
      `Đã lưu ${done}/${entries.length} học viên; còn ${left.length} chưa lưu. ${messageOf(error)} Bấm lưu để thử lại phần chưa lưu.`,
    );
  }
  return `Đã lưu điểm danh ${entries.length} học viên.`;
}
