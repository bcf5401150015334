/** Proposes a link to the person in the panel. A proposal lets nobody see anything. */
import type { Item } from '../../../rules/picker/labels';
import { opens } from '../../frame/dialog/kinds';
import type { Dialogs, Portal } from '../../portal';
import { field } from '../directory/table';
import { pickedKey } from '../learners/lists';
import { candidates } from './lists';
import { hasLinkRules, nameOfKey } from './rows';

interface State {
  /** Who is being chosen: the parent or the learner. */
  readonly famSide: 'ph' | 'hv';
  readonly famPick: string;
}

export const state: State = { famSide: 'ph', famPick: '' };
export const shows = opens('family');

export const dialogs: Dialogs<'family'> = {
  family: {
    title: ({ state: { famSide } }) => (famSide === 'ph' ? 'Liên kết phụ huynh' : 'Thêm con'),
    lead: 'Chọn hồ sơ rồi xem lại hai bên trước khi lưu.',
    size: 'm',
    kicker: 'Liên kết gia đình',
  },
};

export const methods = {
  openLinkParent(this: Portal): void {
    open(this, 'ph');
  },

  openLinkChild(this: Portal): void {
    open(this, 'hv');
  },
};

function open(page: Portal, famSide: State['famSide']): void {
  const list = candidates[famSide](page);
  if (list.filtered || list.error) list.clearFilters();
  else list.want();
  page.setState({ famSide, famPick: '', famError: '' });
  page.openModal('family', undefined, `oe-open-link-${famSide}`);
}

/** On a phone the two names would stand below the fold, while the button that links them is in sight. */
const revealPair = () => document.getElementById('oe-fam-pair')?.scrollIntoView({ block: 'nearest' });

function offered(page: Portal): readonly Item[] {
  const { famSide, fbPeople } = page.state;
  const found = candidates[famSide](page).rows;
  const others = page.dsNguoiDung().filter(({ uid }) => !found.some((row) => row.uid === uid));
  const items = globalThis.OEPicker?.fromFamilySubjects([...found, ...others], fbPeople, famSide) ?? [];
  return items.filter(({ id }) => id !== pickedKey(page));
}

function pairView(page: Portal, chosen: Item) {
  const fixed = { key: pickedKey(page), name: nameOfKey(page, pickedKey(page)) };
  const other = { key: chosen.id, name: chosen.label };
  const [parent, student] = page.state.famSide === 'ph' ? [other, fixed] : [fixed, other];
  const keys = { parentKey: parent.key, studentKey: student.key };
  return {
    parent: parent.name,
    student: student.name,
    save: () => page.familyWrite('create', keys, `Đã lưu chờ xác minh: ${parent.name} với ${student.name}.`),
  };
}

export function bindings(page: Portal) {
  const { famSide, famPick, famBusy: busy, famError: error } = page.state;
  const list = candidates[famSide](page);
  const { q } = list.filters;
  const items = hasLinkRules() ? offered(page) : [];
  const found = globalThis.OEPicker?.pageOf(items, q, 25);
  const rows = found?.rows ?? [];
  const chosen = items.find(({ id }) => id === famPick);
  const fixedKey = pickedKey(page);
  const sought = famSide === 'ph' ? 'phụ huynh' : 'học viên';
  return {
    familyProposal: {
      fixedRole: famSide === 'ph' ? 'Học viên' : 'Phụ huynh',
      fixedName: fixedKey ? nameOfKey(page, fixedKey) : 'Chưa chọn hồ sơ',
      label: `Chọn ${sought}`,
      q: field(q, (typed) => {
        page.setState({ famPick: '' });
        list.type({ q: typed });
      }),
      rows: rows.map(({ id, label }) => ({
        label,
        domId: `oe-fam-pick-${id.replace(/[^\w-]/g, '_')}`,
        isChosen: id === famPick,
        pick(): void {
          if (id === famPick) return;
          page.markEdited();
          page.setState({ famPick: id, famError: '' }, revealPair);
        },
      })),
      more: found?.hasMore
        ? `Còn ${found.remain} người nữa. Gõ thêm đầu họ tên hoặc email để tìm đúng người.`
        : '',
      loadError: list.error && `Chưa tải được danh sách ${sought}: ${list.error}`,
      retry: list.retry,
      isLoading: list.busy && rows.length === 0,
      isEmpty: q.trim() !== '' && rows.length === 0 && !list.busy && !list.error,
      pair: chosen && fixedKey ? pairView(page, chosen) : null,
      isOff: !hasLinkRules(),
      busy,
      error,
    },
  };
}
