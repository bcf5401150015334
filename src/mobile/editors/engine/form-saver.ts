/** Saves a form so that no work is lost: neither what colleagues have stored meanwhile, nor a write without an answer. */
import { Editing } from '../../../common/editing';
import { type Change, changedMeanwhile, isSame } from '../../../common/edits';
import { fields, mapped, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { PhoneRuntime } from '../../../runtime/phone';
import { refuse, type Saved } from '../editor';
import { Attempt } from './attempt';

/** By the fields' names. Of a file it is the name, of an unticked box nothing. */
export type Values = Readonly<Record<string, string>>;
export type Files = Readonly<Record<string, File>>;

export interface PaintedForm {
  readonly context: Unread;
  readonly values: Values;
  /** The fields of the screen's other forms about the same record, under names of their own. */
  readonly beside: Values;
}

/** A form on the screen. */
export interface OpenForm<Painted extends PaintedForm = PaintedForm> {
  readonly kind: string;
  /** As the last paint has filled it. */
  painted(): PaintedForm;
  typed(): { readonly values: Values; readonly files: Files };
  /** The same form with the records of now; with an id, the form of that record. Null when there is none any more. */
  repaint(id?: string): Promise<Painted | null>;
  /** Its screen becomes the one painted just now, with these entries in the form, and leaves nothing of that one. */
  become(now: Painted, values: Values, files: Files): void;
  changeOf(now: Painted, name: string): Change;
  save(runtime: PhoneRuntime, context: Unread, values: Values, files: Files): Promise<Saved>;
}

const mostTries = 3;
/** They add a row to a list, and no form edits it. */
const additions = ['enrollment', 'familyPropose'];
/** They happen once, and keep their reason. */
const endings = ['certificateRevoke', 'sessionCancel'];

/** Nothing is stored yet that could have changed, and what stands in the fields is all the person's own. */
function isNew({ context }: PaintedForm): boolean {
  return context.id === '' || context.mode === 'makeup';
}

/** Of two forms of one kind. Beside the ids a context tells how the record stood when it was painted. */
export function isSameRecord(one: Unread, other: Unread): boolean {
  const recordOf = ({ id, prior: _, expect: __, maxScore: ___, ...whose }: Unread) =>
    JSON.stringify(id ?? whose);
  return recordOf(one) === recordOf(other);
}

function withNote(saved: Saved, note: string): Saved {
  if (typeof saved === 'string') return `${saved} ${note}`;
  return { ...saved, message: `${saved.message} ${note}` };
}

export class FormSaver<Painted extends PaintedForm> {
  /** The press whose outcome is not known yet. */
  private lost: { readonly attempt: Attempt<Saved>; readonly values: Values; readonly files: Files } | null =
    null;
  private readonly record = new Editing<Values>((label, values) => ({
    label: String(label),
    stored: text(values[label]),
  }));

  constructor(
    private readonly runtime: PhoneRuntime,
    private readonly form: OpenForm<Painted>,
  ) {
    const { values, beside } = form.painted();
    this.record.fill({ ...beside, ...values });
  }

  async press(): Promise<Saved> {
    const settled = await this.settleLost();
    if (settled) return settled;
    for (let tries = 1; ; tries += 1) {
      try {
        return await this.save();
      } catch (error) {
        // A stranger's write came first, and nothing was stored: the records are read anew.
        if (fields(error).code !== 'shared-conflict' || tries === mostTries) throw error;
      }
    }
  }

  private async save(): Promise<Saved> {
    await globalThis.QuiloSharedDemo?.catchUp();
    const painted = this.form.painted();
    const typed = this.form.typed();
    if (!isNew(painted)) this.refuseUnseen(await this.form.repaint());
    const attempt = new Attempt(this.runtime, (runtime) =>
      this.form.save(runtime, painted.context, typed.values, typed.files),
    );
    return this.run({ attempt, ...typed });
  }

  private async run(press: NonNullable<typeof this.lost>): Promise<Saved> {
    try {
      return await press.attempt.run();
    } finally {
      this.lost = press.attempt.isUnsettled ? press : null;
    }
  }

  /** What somebody else has changed is shown first, and the next press counts. What was typed stays. */
  private refuseUnseen(now: Painted | null): void {
    if (!now) return;
    const painted = this.form.painted();
    const { values, files } = this.form.typed();
    // A field that this form never had, such as a list that could not be read, says nothing of a colleague.
    const shared = Object.entries(now.values).filter(([name]) => name in painted.values);
    const changes = this.record.changes(values, { ...now.beside, ...Object.fromEntries(shared) });
    if (changes.length === 0) return;
    const refusal = changedMeanwhile(changes.map(({ label }) => this.form.changeOf(now, label)));
    const isTyped = (name: string) => !isSame(values[name], painted.values[name]);
    this.form.become(
      now,
      mapped(now.values, (value, name) => (isTyped(name) ? text(values[name]) : value)),
      files,
    );
    throw refusal;
  }

  /**
   * Learns what became of a press without an answer by repeating it. What was corrected since is then an edit of the
   * record that stands, if there is one. Null when there is still something to save.
   */
  private async settleLost(): Promise<Saved | null> {
    const { lost } = this;
    if (!lost) return null;
    const typed = this.form.typed();
    const isSent = (name: string) => typed.files[name] === lost.files[name];
    const isRepeated =
      JSON.stringify(typed.values) === JSON.stringify(lost.values) && Object.keys(typed.files).every(isSent);
    const repeat = () => this.run(lost);
    const recall = isRepeated ? undefined : globalThis.QuiloSharedDemo?.recall;
    const saved = await (recall?.(repeat) ?? repeat()).catch((error: unknown) => {
      if (this.lost) throw error;
      return null;
    });
    if (!saved) return null;

    if (endings.includes(this.form.kind))
      return isRepeated ? saved : withNote(saved, 'Lý do vẫn như ở lần bấm trước.');
    if (additions.includes(this.form.kind)) {
      if (isRepeated) return saved;
      refuse(
        'Lần bấm trước đã lưu xong với lựa chọn khi đó. Bấm lưu lần nữa nếu muốn lưu thêm lựa chọn đang hiện.',
      );
    }
    const painted = this.form.painted();
    const { id, certId } = lost.attempt.stored;
    const now = await this.form.repaint(isNew(painted) ? text(id || certId) : undefined);
    if (!now) return saved;
    // A reason or a tick is not read back from the record: it counts as typed just now.
    const sent = mapped(now.values, (value, name) =>
      value === painted.values[name] ? value : (lost.values[name] ?? value),
    );
    this.record.fill({ ...now.beside, ...sent });
    this.refuseUnseen(now);
    if (isRepeated) return saved;
    const isStored = (name: string) => isSent(name) && now.values[name] === typed.files[name]?.name;
    const files = Object.fromEntries(Object.entries(typed.files).filter(([name]) => !isStored(name)));
    this.form.become(now, typed.values, files);
    return null;
  }
}
