import { mapped } from '../../common/record';
import type { DataOperations } from '../../provider/contract';
import type { Portal } from '../portal';
import { perActor } from './actor';
import { type Bound, onValue } from './form';
import { type Counter, load, type Still } from './load';
import { readNow, unread } from './outdated';

/** A page as the providers answer it. Where the next begins has three names; a number or a cursor, it is only handed back. */
export interface Paged {
  readonly rows: readonly unknown[];
  readonly next?: unknown;
  readonly after?: unknown;
  readonly cursor?: unknown;
  readonly hasMore?: boolean;
  readonly done?: boolean;
}

type Filters<Name extends string> = Readonly<Record<Name, string>>;
type RowOf<Answer extends Paged> = Answer['rows'][number];

interface Source<Name extends string, Answer extends Paged> {
  /** As they are at first. `q` is the search text: it waits for a pause in the typing and is sent trimmed. */
  readonly filters: Filters<Name>;
  /** `cursor` is null for the first page. */
  readonly ask: (
    data: DataOperations,
    filters: Filters<Name>,
    cursor: unknown,
    page: Portal,
  ) => Promise<Answer>;
  /** The sentence that tells of a failure, of the first page or of one that was to be added. */
  readonly failure: (error: unknown, isFurther: boolean, filters: Filters<Name>) => string;
  /** For loads that follow a page, such as names and counts. */
  readonly done?: (page: Portal, answer: Answer, still: Still) => void;
  /** Where a row may come again on a later page: it shows once. */
  readonly keyOf?: (row: RowOf<Answer>) => string;
  readonly delayMs?: number;
  /** A changed filter reads nothing, not even on a return: the user asks with a button, which calls `reload`. */
  readonly onDemand?: boolean;
  /** When one of these moves, `want` reads the first page again: `_req` does after an administrator's writes. */
  readonly watch?: readonly Counter[];
}

interface Request<Name extends string> {
  readonly filters: Filters<Name>;
  /** Where each page up to the first wanted one begins. Cursors lead only forward, so the way back is kept. */
  readonly trail: readonly unknown[];
  /** How many pages show from there on. */
  readonly pages: number;
  /** Where the last of them begins, when only that is read, and added to the others. */
  readonly added?: unknown;
}

/**
 * A list that the server searches, filters and hands out page by page. Bound as it is, it serves the parts `list-state`,
 * `load-more` and `pager`, and its `fields` the parts `search` and `filter`.
 *
 * ```ts
 * const rooms = pagedList({
 *   filters: { q: '', status: '' },
 *   ask: (data, filters, after) => data.listCatalogPage({ kind: 'room', ...filters, after, limit: 20 }),
 *   failure: (error) => reasonOf(error, 'Không tải được danh mục.'),
 * });
 * export const updated = (page: Portal) => rooms(page).want();
 * ```
 */
export function pagedList<Name extends string, Answer extends Paged>(
  source: Source<Name, Answer>,
): (page: Portal) => PagedList<Name, Answer> {
  return perActor((page, isTheirs) => new PagedList(page, isTheirs, source));
}

export class PagedList<Name extends string, Answer extends Paged> {
  filters: Filters<Name>;
  /** They stay while others are read, and when that fails. */
  rows: readonly RowOf<Answer>[] = [];
  /** The last page as it came, for what it says beside its rows. */
  answer: Answer | null = null;
  error = '';
  busy = false;

  private shown: Request<Name> | null = null;
  private asked: Request<Name> | null = null;
  private askedAt: string | null = null;
  private isOutdated = unread;
  private request = 0;
  /** The request that is on its way. */
  private running = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly page: Portal,
    private readonly isTheirs: Still,
    private readonly source: Source<Name, Answer>,
  ) {
    this.filters = source.filters;
  }

  /** There is nothing to show yet. */
  get loading(): boolean {
    return this.busy && this.rows.length === 0;
  }

  /** The server has said so: a list that could not be read is not empty. */
  get empty(): boolean {
    return this.answer !== null && this.rows.length === 0 && !this.busy && !this.error && !this.hasMore;
  }

  get filtered(): boolean {
    return JSON.stringify(trimmed(this.filters)) !== JSON.stringify(this.source.filters);
  }

  /** The filters are no longer those that were last asked for. */
  get isEdited(): boolean {
    return JSON.stringify(trimmed(this.filters)) !== JSON.stringify(this.asked?.filters);
  }

  get hasMore(): boolean {
    return this.following !== null;
  }

  get pageNo(): number {
    return this.shown?.trail.length ?? 1;
  }

  get noPrevious(): boolean {
    return this.busy || this.pageNo === 1 || !this.isCurrent;
  }

  get noNext(): boolean {
    return this.busy || !this.hasMore;
  }

  get fields(): Readonly<Record<Name, Bound>> {
    return mapped(this.filters, (value, name) => {
      const change = (text: string) => this.change({ ...this.filters, [name]: text }, name === 'q');
      return { value, change: onValue(change) };
    });
  }

  /** For `updated`: reads the first page once, and again when the filters that the screen itself sets have changed. */
  want(set: Partial<Filters<Name>> = {}): void {
    const filters = { ...this.filters, ...set };
    if (JSON.stringify(filters) !== JSON.stringify(this.filters)) this.forget();
    this.filters = filters;
    if (this.askedAt !== this.watched()) this.reload();
    else if (!this.busy && this.isOutdated()) this.readAgain('quietly');
  }

  filter(changed: Partial<Filters<Name>>): void {
    this.change({ ...this.filters, ...changed }, false);
  }

  /** As if this had been typed into a search field: it waits for a pause. */
  type(changed: Partial<Filters<Name>>): void {
    this.change({ ...this.filters, ...changed }, true);
  }

  readonly clearFilters = (): void => this.change(this.source.filters, false);

  /** The first page, in the place of whatever still runs. */
  readonly reload = (): Promise<void> =>
    this.read({ filters: trimmed(this.filters), trail: [null], pages: 1 });

  /** What has failed. */
  readonly retry = (): Promise<void> => (this.asked ? this.read(this.asked) : this.reload());

  /** After a write: all that shows, unless the filters have changed since it was asked for. */
  readonly refresh = (): Promise<void> => this.readAgain();

  readonly more = async (): Promise<void> => {
    const { shown, following } = this;
    if (shown && !this.noNext) await this.read({ ...shown, pages: shown.pages + 1, added: following });
  };

  readonly next = async (): Promise<void> => {
    const { shown, following } = this;
    if (shown && !this.noNext)
      await this.read({ filters: shown.filters, trail: [...shown.trail, following], pages: 1 });
  };

  readonly previous = async (): Promise<void> => {
    const { shown } = this;
    if (shown && !this.noPrevious)
      await this.read({ filters: shown.filters, trail: shown.trail.slice(0, -1), pages: 1 });
  };

  /** Shows a written row as it is now without losing the place in the list. */
  patchRows(patch: (row: RowOf<Answer>) => RowOf<Answer>): void {
    this.rows = this.rows.map(patch);
    // What is being read may have missed the write.
    if (this.running === this.request) this.isOutdated = unread;
    this.page.forceUpdate();
  }

  /** The rows may not be shown any more; the next `want` reads again. The filters stay. */
  forget(): void {
    this.interrupt(false);
    this.rows = [];
    this.answer = this.shown = this.asked = this.askedAt = null;
  }

  /** The rows belong to the search that was last asked for, so their cursors are of use. */
  private get isCurrent(): boolean {
    return this.shown?.filters === this.asked?.filters;
  }

  private get following(): unknown {
    return this.answer && this.isCurrent ? followingOf(this.answer) : null;
  }

  /** The page that its user has turned to stays, and so do those that were added. */
  private async readAgain(how?: 'quietly'): Promise<void> {
    const last = this.isCurrent ? this.shown : this.asked;
    if (!last || (this.isEdited && !this.source.onDemand)) return this.reload();
    const { filters, trail, pages } = last;
    await this.read({ filters, trail, pages }, how);
  }

  private change(filters: Filters<Name>, isTyped: boolean): void {
    this.filters = filters;
    if (this.source.onDemand) this.page.forceUpdate();
    else if (!isTyped) this.reload();
    else {
      this.interrupt(true);
      this.timer = setTimeout(() => this.isTheirs() && this.reload(), this.source.delayMs ?? 250);
    }
  }

  /** Whatever runs or waits is late from now on. */
  private interrupt(busy: boolean): void {
    clearTimeout(this.timer);
    this.request += 1;
    this.busy = busy;
    this.error = '';
    this.page.forceUpdate();
  }

  /** Nobody has asked for what is read quietly, so only its answer shows. */
  private async read(asked: Request<Name>, how?: 'quietly'): Promise<void> {
    const { page, source } = this;
    if (how) this.request += 1;
    else this.interrupt(true);
    const { request } = this;
    this.running = request;
    const still = () => this.isTheirs() && request === this.request;
    const isFurther = asked.added !== undefined;
    this.asked = asked;
    if (!isFurther) this.isOutdated = readNow(page);
    if (!isFurther && asked.trail.length === 1) this.askedAt = this.watched();
    await load(still, (data) => this.pagesOf(data, asked), {
      done: (answers) => {
        const rows = answers.flatMap((answer): readonly RowOf<Answer>[] => answer.rows);
        this.rows = distinct(isFurther ? [...this.rows, ...rows] : rows, source.keyOf);
        this.answer = answers.at(-1) ?? null;
        this.shown = asked;
        this.end('');
        for (const answer of answers) source.done?.(page, answer, still);
      },
      failed: (error) => this.end(source.failure(error, isFurther, asked.filters)),
    });
  }

  /** One after the other, for each begins where the one before ends by now. */
  private async pagesOf(data: DataOperations, asked: Request<Name>): Promise<readonly Answer[]> {
    const { filters, trail, pages, added } = asked;
    const count = added === undefined ? pages : 1;
    const answers: Answer[] = [];
    let cursor = added ?? trail.at(-1);
    do {
      const answer = await this.source.ask(data, filters, cursor, this.page);
      answers.push(answer);
      cursor = followingOf(answer);
    } while (cursor && answers.length < count);
    return answers;
  }

  private end(error: string): void {
    this.running = 0;
    this.busy = false;
    this.error = error;
    this.page.forceUpdate();
  }

  private watched(): string {
    return this.source.watch?.map((counter) => this.page[counter]).join() ?? '';
  }
}

function followingOf(answer: Paged): unknown {
  if (answer.done === true || answer.hasMore === false) return null;
  return answer.next || answer.after || answer.cursor || null;
}

function trimmed<Name extends string>(filters: Filters<Name>): Filters<Name> {
  return mapped(filters, (value) => value.trim());
}

function distinct<Row>(rows: readonly Row[], keyOf?: (row: Row) => string): readonly Row[] {
  if (!keyOf) return rows;
  const seen = new Set<string>();
  return rows.filter((row) => !seen.has(keyOf(row)) && seen.add(keyOf(row)));
}
