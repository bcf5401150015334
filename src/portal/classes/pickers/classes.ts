import { filled } from '../../../common/record';
import type { ClassRow, Page } from '../../../provider/contract';
import { reasonOf } from '../../kit/load';
import { type PagedList, pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';

/** The pickers that offer classes. For an administrator each has its own search on the server. */
export type ClassPicker = 'enroll' | 'enrollTo' | 'sess' | 'schedFilter' | 'gvHome' | 'matForm' | 'matFilter';

type Search = PagedList<'q', Page<ClassRow>>;

const classSearch = (): ((page: Portal) => Search) =>
  pagedList({
    filters: { q: '' },
    ask: (data, { q }, cursor) => data.listClassesPage({ q, limit: 25, cursor }),
    failure: (error) => reasonOf(error, 'Chưa tìm được lớp.'),
    done: (page, { rows }) => page.rememberClasses(rows),
    watch: ['_req'],
  });

const searches: Record<ClassPicker, (page: Portal) => Search> = {
  enroll: classSearch(),
  enrollTo: classSearch(),
  sess: classSearch(),
  schedFilter: classSearch(),
  gvHome: classSearch(),
  matForm: classSearch(),
  matFilter: classSearch(),
};

export const methods = {
  /** The picker's search as a paged list, for its `fields.q`, `busy`, `error`, `hasMore` and `more`. */
  clsHits(this: Portal, picker: ClassPicker): Search {
    return searches[picker](this);
  },

  /** For `updated`, while the picker shows: reads its first page, and again after a write. */
  wantClasses(this: Portal, picker: ClassPicker): void {
    if (this.isAdminNow()) this.clsHits(picker).want();
  },

  adminClassSearch(this: Portal, picker: ClassPicker, q: string): void {
    if (this.isAdminNow()) this.clsHits(picker).filter({ q });
  },

  /** The same, after a pause in the typing. */
  onClassPickQ(this: Portal, picker: ClassPicker, q: string): void {
    if (this.isAdminNow()) this.clsHits(picker).type({ q });
  },

  classPickSource(this: Portal, picker: ClassPicker): readonly ClassRow[] {
    return this.isAdminNow() ? this.clsHits(picker).rows : filled(this.state.fbClasses);
  },
};
