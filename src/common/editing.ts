import { type Change, newsIn } from './edits';

/**
 * A stored record on the screen, so that a press is told when the record says something else by now. `form` has one of its
 * own; a form whose fields the page holds keeps one beside them, and gives `show` to put new values into those. It may
 * know more than can be typed, such as whether the record is published.
 */
export class Editing<Fields extends object> {
  /** The record as its person has seen it. */
  private seen: Partial<Fields> = {};
  /** What was typed into the last save. Found in the record, it is no colleague's change. */
  private sent: Partial<Fields> = {};

  constructor(
    private readonly describe: (name: keyof Fields, stored: Fields) => Change,
    private readonly show: (stored: Partial<Fields>, seen: Partial<Fields>) => void = () => {},
  ) {}

  /** The screen now shows the record like this. */
  fill(fields: Fields): void {
    this.seen = fields;
    this.sent = {};
  }

  /**
   * What the record, as it stands now, says otherwise than the screen; null for a new one. It is told once: fields that
   * nobody typed into show it from now on, and what was typed stays. Once that `isWritten`, it is news too when the
   * record says again what it said before.
   */
  changes(typed: Partial<Fields>, stored: Fields | null, isWritten = false): readonly Change[] {
    const { seen } = this;
    const wanted = { ...seen, ...typed };
    const known = isWritten ? [wanted] : [wanted, seen, { ...seen, ...this.sent }];
    const news = stored ? newsIn<Fields>(stored, ...known) : [];
    if (news.length === 0) this.sent = typed;
    if (!stored) return [];
    this.seen = stored;
    const touched = newsIn<Fields>(typed, seen);
    const untouched = news.filter((name) => !touched.includes(name));
    if (untouched.length > 0) this.show(only<Fields>(stored, untouched), seen);
    return news.map((name) => this.describe(name, stored));
  }

  /** The record was read again, or another one is chosen: what the form shows now. What was typed stays. */
  follow(typed: Fields, stored: Fields): Fields {
    const touched = newsIn<Fields>(typed, this.seen, stored);
    this.seen = { ...stored, ...only<Fields>(this.seen, touched) };
    return { ...stored, ...only<Fields>(typed, touched) };
  }

  /** The last save is confirmed, and its form stays open. */
  saved(): void {
    this.seen = { ...this.seen, ...this.sent };
    this.sent = {};
  }
}

function only<Fields extends object>(
  fields: Partial<Fields>,
  names: readonly (keyof Fields)[],
): Partial<Fields> {
  const picked: Partial<Fields> = {};
  for (const name of names) picked[name] = fields[name];
  return picked;
}
