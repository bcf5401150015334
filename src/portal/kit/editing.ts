import { type Clash, editedMeanwhile, editsOf, isSame } from '../../common/edits';

/**
 * A stored record in a form, so that a save changes only what its person has changed. `form` has one of its own; a form
 * whose fields the page holds keeps one beside them.
 */
export class Editing<Fields extends object> {
  private filled: Partial<Fields> = {};
  /** What was typed into the last save. Found in the record, it is no colleague's change. */
  private sent: Partial<Fields> = {};

  constructor(private readonly describe: (name: keyof Fields, stored: Fields) => Clash) {}

  /** The form now shows the record like this. */
  fill(fields: Fields): void {
    this.filled = fields;
    this.sent = {};
  }

  /**
   * What to save over the record as it stands now; null for a new one. Throws, once, when somebody else has changed a
   * field that was typed into as well: the message says what stands there, and the next save counts. A button that saves
   * some of the fields names only those.
   */
  over<Typed extends Partial<Fields>>(typed: Typed, stored: Fields | null): Typed;
  over(typed: Fields, stored: Fields | null): Fields {
    if (!stored) {
      this.sent = typed;
      return typed;
    }
    const known = { ...stored, ...this.filled, ...sameAs(stored, this.sent) };
    const { merged, changed, clashes } = editsOf(known, typed, stored);
    this.filled = { ...known, ...only(stored, changed) };
    if (clashes.length > 0) throw editedMeanwhile(clashes.map((name) => this.describe(name, stored)));
    this.sent = only(typed, changed);
    return merged;
  }

  /** The record was read again, or another one is chosen: what the form shows now. What was typed stays. */
  follow(typed: Fields, stored: Fields): Fields {
    const { merged, changed } = editsOf({ ...stored, ...this.filled }, typed, stored);
    const differing = changed.filter((name) => !isSame(typed[name], stored[name]));
    this.filled = { ...stored, ...only({ ...stored, ...this.filled }, differing) };
    return merged;
  }

  /** The last save is confirmed, and its form stays open. */
  saved(): void {
    this.filled = { ...this.filled, ...this.sent };
    this.sent = {};
  }
}

function only<Fields extends object>(fields: Fields, names: readonly (keyof Fields)[]): Partial<Fields> {
  const picked: Partial<Fields> = {};
  for (const name of names) picked[name] = fields[name];
  return picked;
}

/** Those that read the same in both. */
function sameAs<Fields extends object>(stored: Fields, sent: Partial<Fields>): Partial<Fields> {
  const names: (keyof Fields)[] = [];
  for (const name in sent) if (isSame(sent[name], stored[name])) names.push(name);
  return only(stored, names);
}
