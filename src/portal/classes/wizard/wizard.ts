/*
 * Keeps the wizard's state and gives the page the methods that move it: open, step, preview, leave
 * a date out, commit. Each method reads the draft from the state, lets the draft's functions judge
 * it, and stores the result through `wzPatch`. What needs the server runs through `save` under the
 * shared flag `wzBusy`, which also holds back stepping, leaving dates out and a second commit. A
 * series has to be previewed before it can be committed, and the preview must match the present
 * draft and room.
 */
import { Editing } from '../../../common/editing';
import { text } from '../../../common/text';
import type { DataOperations } from '../../../provider/contract';
import { perActor } from '../../kit/actor';
import { causeOf } from '../../kit/load';
import { reveal } from '../../kit/reveal';
import { isSecondClick, save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { programs } from '../words';
import { commit } from './commit';
import {
  commitRefusal,
  hasSeries,
  isComplete,
  newWizard,
  type Wizard,
  withSkipToggled,
  wzItems,
  wzSig,
} from './draft';

interface State {
  readonly wz: Wizard | null;
  /** A check or the writing runs. */
  readonly wzBusy: boolean;
}

export const state: State = { wz: null, wzBusy: false };

export const dialogs: Dialogs<'classWizard'> = {
  classWizard: {
    title: 'Tạo lớp mới (4 bước)',
    lead: 'Lùi / tiến giữ nháp; chỉ bước cuối mới ghi. Hủy trước khi xác nhận không ghi gì.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    // Drops the draft and its ledger; answers that come later find null and change nothing.
    closed: () => ({ wz: null }),
  },
};

const roomIdOf = (page: Portal) => text(page.pkChosen('wz')?.roomId);

/**
 * The callback runs after the new step has been rendered; before that, the element to focus would
 * still belong to the old one.
 */
function goTo(page: Portal, step: number): void {
  page.wzPatch({ step, err: '' });
  page.forceUpdate(() => {
    document.getElementById('oe-modal-body')?.scrollTo(0, 0);
    page.focusNew(document.getElementById('oe-wz-step'));
  });
}

/**
 * The pattern lets an empty field through, takes `12` and `012`, and refuses `0`, `-1` and `1.5`.
 */
function firstStepFault({ programId, capacity }: Wizard, code: string): string {
  if (!code) return 'Nhập mã lớp hợp lệ.';
  if (!programs().some(({ id }) => id === programId)) return 'Chọn chương trình trong danh mục 19 khóa.';
  return /^(0*[1-9]\d*)?$/.test(capacity.trim())
    ? ''
    : 'Sức chứa là số nguyên dương (để trống nếu chưa đặt).';
}

async function checkFirstStep(page: Portal, wz: Wizard): Promise<void> {
  const code = text(globalThis.OEClassOps?.normalizeClassCode(wz.code));
  const err = firstStepFault(wz, code);
  // The normalised code replaces the typed one, so the later steps and writes use the code that
  // was checked here.
  page.wzPatch(err ? { err } : { err, code });
  if (err) return;
  await save(page, {
    busy: 'wzBusy',
    content: code,
    ask: (data) => data.classesByIds([code]),
    // The lookup answers with a list; an empty one means that the code is free, and only then does
    // the step change.
    done: ([taken]) =>
      taken ? page.wzPatch({ err: `Mã lớp ${code} đã tồn tại — chọn mã khác.` }) : goTo(page, 2),
    failed: (error) => page.wzPatch({ err: `Chưa kiểm được mã lớp: ${causeOf(error)}` }),
  });
}

/**
 * Computes the dates, then has them checked against the sessions already booked and against
 * learners and rooms.
 */
async function previewOf(data: DataOperations, wz: Wizard, roomId: string): Promise<Partial<Wizard>> {
  const { items, capped } = wzItems(wz, roomId);
  const sessions = await data.listSessionsRange(text(items[0]?.date), text(items.at(-1)?.date));
  // Sessions that this wizard has made already do not stand in their own way.
  const others = sessions.filter(({ status, seriesId }) => status !== 'cancelled' && seriesId !== wz.key);
  // Only dates that would be created are checked for learners and rooms; with none left the
  // request is not made.
  const times = items
    .filter(({ skip, value }) => !skip && value)
    .map(({ date }) => ({ date, start: wz.start, end: wz.end }));
  const place = roomId ? { roomId } : { room: '' };
  const warnings =
    times.length > 0 ? (await data.sessionStudentPreview(wz.code, times, '', place)).items : [];
  // The signature is taken from the draft that was sent. If the user edits while the request runs,
  // it no longer matches and the preview counts as stale.
  return {
    preview: globalThis.OEScheduleOps?.seriesPreview(items, others) ?? [],
    stu: Object.fromEntries(warnings.map((warning) => [warning.date, warning])),
    pvKey: wzSig(wz, roomId),
    capped,
    ack: false,
  };
}

/** Of the class that the wizard has made, where they could not be written with it. */
const seats = perActor(
  () =>
    new Editing<{ readonly capacity: string }>((_, { capacity }) => ({
      label: 'Sức chứa',
      stored: capacity,
    })),
);

export const methods = {
  // Clears what an earlier wizard left, the remembered capacity and the picked teacher, before the
  // dialog opens on a new draft.
  wzOpen(this: Portal): void {
    seats(this).fill({ capacity: '' });
    this.setState({ ...this.resetPickStaff(), wz: newWizard() });
    this.pkOpen('wz');
    this.openModal('classWizard');
  },

  // Works on the state as it is when the change is applied, so patches in a row add up. Without a
  // wizard it stays null.
  wzPatch(this: Portal, patch: Partial<Wizard>): void {
    this.setState(({ wz }) => ({ wz: wz && { ...wz, ...patch } }));
  },

  async wzNext(this: Portal): Promise<void> {
    const { wz, wzBusy } = this.state;
    if (!wz || wzBusy || wz.step === 4 || isSecondClick()) return;
    // Step 1 moves on only after the server's answer. Step 3 needs a matching preview if there is
    // a series; step 2 has no check of its own.
    if (wz.step === 1) await checkFirstStep(this, wz);
    else if (wz.step === 3 && hasSeries(wz) && wz.pvKey !== wzSig(wz, roomIdOf(this)))
      this.wzPatch({
        err: 'Bấm “Xem trước lịch” (hoặc xem trước lại sau khi đổi) trước khi sang bước kiểm tra.',
      });
    else goTo(this, wz.step + 1);
  },

  wzBack(this: Portal): void {
    const { wz, wzBusy } = this.state;
    // After the first write the typed values must stay as they are, because a retry compares the
    // class with them.
    if (wz && wz.step > 1 && !wz.led && !wzBusy) goTo(this, wz.step - 1);
  },

  async wzPreview(this: Portal): Promise<void> {
    const { wz } = this.state;
    if (!wz) return;
    const roomId = roomIdOf(this);
    // Checks locally first, so a draft without usable dates costs no request.
    const { error: err } = wzItems(wz, roomId);
    this.wzPatch({ err });
    if (err) return;
    await save(this, {
      busy: 'wzBusy',
      content: wzSig(wz, roomId),
      // The curriculum has to be there first: `wzItems` takes the programme's last content number
      // from it.
      ask: (data) => this.readCurriculum(wz.programId).then(() => previewOf(data, wz, roomId)),
      done: (preview) => {
        this.wzPatch(preview);
        this.forceUpdate(() => reveal('oe-wz-preview'));
      },
      failed: (error) => this.wzPatch({ err: `Không xem trước được: ${causeOf(error)}` }),
    });
  },

  wzToggleSkip(this: Portal, date: string): void {
    const { wz, wzBusy } = this.state;
    if (!wz?.preview || wzBusy || isSecondClick()) return;
    this.markEdited();
    this.wzPatch(withSkipToggled(wz, date, roomIdOf(this)));
  },

  // Used for the first confirmation and for each retry; the ledger in the draft tells `commit`
  // what is already done.
  async wzCommit(this: Portal): Promise<void> {
    const { wz, wzBusy } = this.state;
    if (!wz || wzBusy || isSecondClick()) return;
    const err = commitRefusal(wz, roomIdOf(this));
    this.wzPatch({ err });
    if (err) return;
    // `changes` may replace this before `ask` hands it to `commit`.
    let known = wz;
    await save(this, {
      busy: 'wzBusy',
      content: wz.key,
      changes: async (data) => {
        const { led } = wz;
        // Only a capacity whose write failed can be in doubt; in other cases there is nothing to
        // compare.
        if (led?.capacity !== 'fail') return [];
        const [cls] = await data.classesByIds([wz.code]);
        // Both sides go through the same conversion, so a typed `012` equals a stored 12.
        const [capacity, stored] = [text(Number(wz.capacity)), text(cls?.capacity)];
        // Only the answer was lost.
        if (capacity === stored) known = { ...wz, led: { ...led, capacity: 'ok', capErr: '' } };
        // A stored value that differs is reported to the user first instead of being overwritten
        // at once.
        return seats(this).changes({ capacity }, { capacity: stored });
      },
      ask: (data, _, attempt) => commit(this, data, known, attempt),
      // Also reached when single steps have failed, since `commit` records those in the ledger
      // instead of throwing.
      done: (led) => {
        if (led.created) this.afterClassWrite();
        this.forceUpdate(() => reveal('oe-wz-ledger'));
        // With something left undone the dialog stays marked as edited and waits for a retry.
        if (!isComplete({ ...wz, led })) return;
        this.markClean();
        this.forceUpdate(() => document.getElementById('oe-wz-open')?.focus());
      },
      failed: (error) => this.wzPatch({ err: this.staffOpNotice(error) }),
    });
  },
};
