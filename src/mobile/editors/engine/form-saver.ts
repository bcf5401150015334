/** Saves a form so that no work is lost: neither what colleagues have stored meanwhile, nor a write without an answer. */
import { type Clash, editedMeanwhile, editsOf } from '../../../common/edits';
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
}

/** A form on the screen. */
export interface OpenForm<Painted extends PaintedForm = PaintedForm> {
  readonly kind: string;
  /** As the last paint has filled it. */
  painted(): PaintedForm;
  typed(): { readonly values: Values; readonly files: Files };
  /** The same form with the records of now; with an id, the form of that record. Null when there is none any more. */
  repaint(id?: string): Promise<Painted | null>;
  /** It becomes the form painted just now, with these entries in it, and leaves nothing of that one. */
  become(now: Painted, values: Values, files: Files): void;
  clashOf(now: Painted, name: string): Clash;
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

  constructor(
    private readonly runtime: PhoneRuntime,
    private readonly form: OpenForm<Painted>,
  ) {}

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
    const now = isNew(painted) ? null : await this.form.repaint();
    const values = now ? this.merged(now, painted.values, typed) : typed.values;
    const { context } = now ?? painted;
    const attempt = new Attempt(this.runtime, (runtime) =>
      this.form.save(runtime, context, values, typed.files),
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

  /** What was typed, and where nobody typed what is stored now. A field that both have changed refuses the save. */
  private merged(now: Painted, filled: Values, typed: ReturnType<OpenForm['typed']>): Values {
    const stored = mapped(typed.values, (_, name) => now.values[name] ?? text(filled[name]));
    const { merged, clashes } = editsOf(filled, typed.values, stored);
    if (clashes.length > 0) {
      const refusal = editedMeanwhile(clashes.map((name) => this.form.clashOf(now, name)));
      this.form.become(now, merged, typed.files);
      throw refusal;
    }
    return merged;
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
    const isSame =
      JSON.stringify(typed.values) === JSON.stringify(lost.values) && Object.keys(typed.files).every(isSent);
    const repeat = () => this.run(lost);
    const recall = isSame ? undefined : globalThis.QuiloSharedDemo?.recall;
    const saved = await (recall?.(repeat) ?? repeat()).catch((error: unknown) => {
      if (this.lost) throw error;
      return null;
    });
    if (!saved || isSame) return saved;

    if (endings.includes(this.form.kind)) return withNote(saved, 'Lý do vẫn như ở lần bấm trước.');
    if (additions.includes(this.form.kind)) {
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
    const isStored = (name: string) => isSent(name) && now.values[name] === typed.files[name]?.name;
    const files = Object.fromEntries(Object.entries(typed.files).filter(([name]) => !isStored(name)));
    this.form.become(now, this.merged(now, sent, { values: typed.values, files }), files);
    return null;
  }
}
