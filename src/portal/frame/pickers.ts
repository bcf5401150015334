import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { ClassRecord } from '../../records';
import type { Item } from '../../rules/picker/labels';
import type { Portal } from '../portal';

/** What the dialogs that offer accounts and classes search for, and who or what is chosen there. */
export const state = {
  pickStaffQ: '',
  classStaffUid: '',
  pickEnrollClassQ: '',
  pickEnrollHvQ: '',
  enrollStudentId: '',
  pickEnrollToClassQ: '',
  enrollToClassId: '',
  pickMatHvQ: '',
  matStudentUid: '',
};

type Key = keyof typeof state;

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
}

/**
 * A search field with at most 25 suggestions; what lies beyond is reached by typing more. Everything is worked out when
 * the template reads it, so a picker that does not show costs nothing.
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

  get line(): string {
    const { chosen, nameOf, says = 'Đã chọn: ', none } = this.source;
    const name = globalThis.OEPicker?.selectedLabel(this.items, chosen) || (chosen && nameOf?.(chosen));
    return name ? says + name : none;
  }

  get rows() {
    const { chosen, choose } = this.source;
    return (this.found?.rows ?? []).map(({ id, label }) => ({
      id,
      label,
      chosen: id === chosen,
      pick: () => {
        if (id === chosen) return;
        this.page.markEdited();
        choose(id);
      },
    }));
  }

  get more(): string {
    const { more, hasMore } = this.source;
    return (more && (this.found?.hasMore || hasMore?.()) && more(this.found?.remain ?? 0)) || '';
  }

  readonly onQuery = ({ target }: Event): void => {
    if (target instanceof HTMLInputElement) this.source.search(target.value);
  };

  /** Enter takes the first suggestion. */
  readonly onKey = (event: KeyboardEvent): void => {
    if (event.key !== 'Enter' || event.isComposing) return;
    event.preventDefault();
    const first = globalThis.OEPicker?.firstRowId(this.items, this.source.query);
    if (first) this.source.choose(first);
  };

  private get items(): readonly Item[] {
    this.#items ??= this.source.items();
    return this.#items;
  }

  private get found() {
    return globalThis.OEPicker?.pageOf(this.items, this.source.query);
  }
}

const moreOf = (what: number | string) => `Còn ${what} — thu hẹp từ khóa. Tối đa 25 dòng gợi ý.`;

export function bindings(page: Portal) {
  const { state } = page;
  const rules = globalThis.OEPicker;
  const choose = (key: Key) => (id: string) => page.setState({ [key]: id });
  const search = (key: Key, askServer: (query: string) => void) => (query: string) => {
    page.setState({ [key]: query });
    askServer(query);
  };
  const classes = (key: string) => () => rules?.fromClasses(page.classPickSource(key)) ?? [];
  const nameOfClass = (code: string) => {
    const known = page.classOf(code);
    return known ? text(rules?.classLabel(known)) : '';
  };
  const { classEditCode = '' }: ClassInFocus = state;

  return {
    staffPicker: new Picker(page, {
      items: () => rules?.fromUsers(page.nhanSuChonDuoc(), 'gv') ?? [],
      query: state.pickStaffQ,
      chosen: state.classStaffUid,
      none: 'Chưa gán giáo viên',
      search: search('pickStaffQ', (query) => page.schedulePickStaffSearch(query)),
      choose: choose('classStaffUid'),
      more: moreOf,
    }),
    enrollClassPicker: new Picker(page, {
      items: classes('enroll'),
      query: state.pickEnrollClassQ,
      chosen: classEditCode,
      none: 'Chưa chọn lớp',
      search: search('pickEnrollClassQ', (query) => page.onClassPickQ('enroll', query)),
      choose: (code) => page.focusClass(code),
      more: (remain) =>
        moreOf(page.isAdminNow() ? 'lớp khác khớp trên máy chủ (tìm theo đầu mã lớp)' : remain),
      hasMore: () => page.hasMoreClasses('enroll'),
      nameOf: nameOfClass,
    }),
    enrollHvPicker: new Picker(page, {
      items: () => rules?.fromEnrollSubjects(page.hocVienChonDuoc(), state.fbPeople) ?? [],
      query: state.pickEnrollHvQ,
      chosen: state.enrollStudentId,
      none: 'Chưa chọn học viên',
      search: search('pickEnrollHvQ', (query) => page.hoanLichTimHocVien(query)),
      choose: choose('enrollStudentId'),
      more: (remain) => `Còn ${remain} người nữa. Gõ thêm đầu họ tên hoặc email để tìm đúng người.`,
    }),
    enrollToPicker: new Picker(page, {
      items: classes('enrollTo'),
      query: state.pickEnrollToClassQ,
      chosen: state.enrollToClassId,
      says: 'Đích: ',
      none: 'Chưa chọn lớp đích',
      search: search('pickEnrollToClassQ', (query) => page.onClassPickQ('enrollTo', query)),
      choose: choose('enrollToClassId'),
      nameOf: nameOfClass,
    }),
    matHvPicker: new Picker(page, {
      items: () => rules?.fromUsers(page.hocVienChonDuoc(), 'hv') ?? [],
      query: state.pickMatHvQ,
      chosen: state.matStudentUid,
      none: 'Chưa chọn học viên',
      search: search('pickMatHvQ', (query) => page.hoanLichTimHocVien(query)),
      choose: choose('matStudentUid'),
      more: moreOf,
    }),
  };
}

/** The class and enrolment page keeps the class that it works on. */
interface ClassInFocus {
  readonly modal: string;
  readonly classEditCode?: ClassRecord['code'];
}

type State = typeof state;
declare module '../portal' {
  interface PortalState extends State {}
}
