import type { SignedUser } from '../../provider/contract';
import type { FamilyLink, Person } from '../../records';
import type { Loaded } from '../frame/records';
import { load, reasonOf, type Still } from '../kit/load';
import type { Portal } from '../portal';

/** What the lists have read beside the people themselves. It is read again after every write. */
interface Details {
  readonly linkDone: Readonly<Record<string, boolean>>;
  readonly famPageRows: Loaded<FamilyLink>;
  readonly famPageNo: number;
  readonly famPageMore: boolean;
  readonly famPageLoaded: boolean;
  readonly famLinkTotal: number | null;
}

interface State extends Details {
  readonly fbPeople: Loaded<Person>;
  readonly peopleHasMore: boolean;
  readonly peopleLoadError: string;
}

const unread: Details = {
  linkDone: {},
  famPageRows: null,
  famPageNo: 1,
  famPageMore: false,
  famPageLoaded: false,
  famLinkTotal: null,
};

export const state: State = { ...unread, fbPeople: null, peopleHasMore: false, peopleLoadError: '' };

interface Fields {
  /** What the lists have asked for already, by id, and how far they have read. */
  _linkAsk: Record<string, 1>;
  _famCursors: unknown[];
  _peopleCursor: unknown;
}

const unasked = (): Fields => ({
  _linkAsk: {},
  _famCursors: [null],
  _peopleCursor: null,
});

export const fields: Fields = unasked();

export function started(page: Portal, { role }: SignedUser, still: Still): void {
  if (role !== 'admin') return;
  Object.assign(page, unasked());
  page.setState(unread, () => {
    page.reloadStaff();
    page.loadPeopleTotals();
  });
  loadPeople(page, still);
}

function loadPeople(page: Portal, still: Still): void {
  const show = (fbPeople: State['fbPeople'], peopleHasMore: boolean, peopleLoadError: string) =>
    page.setState({ fbPeople, peopleHasMore, peopleLoadError });
  if (!globalThis.OEAuth?.data.listPeoplePage) {
    show([], true, 'Chưa có phân trang hồ sơ — không coi trang đầu là toàn kho.');
    return;
  }
  load(still, (data) => data.listPeoplePage({ limit: 50 }), {
    done: ({ rows, done, cursor }) => {
      page._peopleCursor = cursor ?? null;
      page.nhoHoSo(rows);
      show(rows, !done, '');
    },
    failed: (error) => show([], false, reasonOf(error, 'Không tải được hồ sơ nghiệp vụ.')),
  });
}

/** On a narrow screen a record lies over its list. */
export function onEscape(page: Portal): (() => void) | undefined {
  return page.state.narrow && page.hasRecordPanel() ? () => page.closeRecordPanel() : undefined;
}
