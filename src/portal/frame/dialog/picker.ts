import type { Item } from '../../../rules/picker/labels';
import type { Portal } from '../../portal';

interface Source {
  readonly items: () => readonly Item[];
  readonly query: string;
  readonly chosen: string;
  /** Before the name of the choice, and in its place while there is none. */
  readonly says?: string;
  readonly none: string;
  /** Takes a new search text, here and on the server. */
  readonly search: (query: string) => void;
  readonly choose: (id: string) => void;
  /** What stands under the suggestions when more match. */
  readonly more?: (remain: number) => string;
  /** The server has more, whatever this page holds. */
  readonly hasMore?: () => boolean;
  /** The name of a choice that is not among the items. */
  readonly nameOf?: (id: string) => string;
  /** The server finds people by the beginning of their names, which is said when it finds nobody. */
  readonly people?: true;
  /** Why the list could not be loaded. */
  readonly error?: string;
}

/** What most pickers say under their suggestions. */
export const moreOf = (what: number | string): string =>
  `Còn ${what} — thu hẹp từ khóa. Tối đa 25 dòng gợi ý.`;

/**
 * A search field with at most 25 suggestions; what lies beyond is reached by typing more. Everything is worked out when
 * the template reads it, so a picker that does not show costs nothing. Its markup is `parts/forms/picker.html`.
 */
export class Picker {
  #items: readonly Item[] | undefined;

  constructor(
    private readonly page: Portal,
    private readonly source: Source,
  ) {}

  get query(): string {
    return this.source.query;
  }

  get chosen(): string {
    return this.source.chosen;
  }

  get error(): string {
    return this.source.error ?? '';
  }

  get line(): string {
    const { chosen, nameOf, says = 'Đã chọn: ', none } = this.source;
    const name = globalThis.OEPicker?.selectedLabel(this.items, chosen) || (chosen && nameOf?.(chosen));
    return name ? says + name : none;
  }

  get rows() {
    return (this.found?.rows ?? []).map(({ id, label }) => ({
      id,
      label,
      chosen: id === this.chosen,
      pick: () => this.pick(id),
    }));
  }

  get foundNobody(): boolean {
    const { people = false, query } = this.source;
    return people && query.trim() !== '' && !this.error && this.found?.rows.length === 0;
  }

  get more(): string {
    const { more, hasMore } = this.source;
    return (more && (this.found?.hasMore || hasMore?.()) && more(this.found?.remain ?? 0)) || '';
  }

  readonly onQuery = ({ target }: Event): void => {
    if (target instanceof HTMLInputElement) this.source.search(target.value);
  };

  readonly retry = (): void => this.source.search(this.source.query);

  /** Enter takes the first suggestion. */
  readonly onKey = (event: Pick<KeyboardEvent, 'key' | 'isComposing' | 'preventDefault'>): void => {
    if (event.key !== 'Enter' || event.isComposing) return;
    event.preventDefault();
    const first = globalThis.OEPicker?.firstRowId(this.items, this.source.query);
    if (first) this.pick(first);
  };

  private pick(id: string): void {
    if (id === this.chosen) return;
    this.page.markEdited();
    this.source.choose(id);
  }

  private get items(): readonly Item[] {
    this.#items ??= this.source.items();
    return this.#items;
  }

  private get found() {
    return globalThis.OEPicker?.pageOf(this.items, this.source.query);
  }
}
