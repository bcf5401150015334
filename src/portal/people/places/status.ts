/** Stops a campus or a room, or takes it into use again. What still uses it is shown and never changed. */
import { classStatusLabel } from '../../../common/centre/class-status';
import { isSame } from '../../../common/edits';
import { text } from '../../../common/text';
import { dayFirst } from '../../../common/words';
import type { PlaceKind, PlaceName, PlaceRow, PlaceUses } from '../../../provider/contract';
import type { Campus } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { keyedLoad } from '../../kit/keyed-load';
import { causeOf, reasonOf } from '../../kit/load';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { joined } from '../directory/table';
import { isStopped, placeWord, statusWord } from './words';

type Change = PlaceName & Pick<Campus, 'name' | 'status'>;
type Part = 'classes' | 'sessions';

interface State {
  /** `status` is the one that it is to get. */
  readonly catStat: Change | null;
  readonly catUses: PlaceUses | null;
  readonly catStatBusy: boolean;
  readonly catStatErr: string;
}

export const state: State = { catStat: null, catUses: null, catStatBusy: false, catStatErr: '' };
export const shows = opens('catalogStatus');

const stops = ({ state: { catStat } }: Portal) => catStat?.status === 'inactive';
const verb = (page: Portal) => (stops(page) ? 'Ngừng dùng' : 'Khôi phục');

export const dialogs: Dialogs<'catalogStatus'> = {
  catalogStatus: {
    title: (page) => `${verb(page)} ${placeWord(page.state.catStat?.kind)}`,
    lead: 'Không xóa lịch sử; không tự hủy / dời buổi.',
    size: 'm',
    kicker: 'Thiết lập',
    tone: (page) => (stops(page) ? 'danger' : 'warn'),
  },
};

/** Without a part, the first page of both lists. */
const uses = keyedLoad({
  async ask(data, { kind, id, part }: PlaceName & { readonly part?: Part }, page): Promise<PlaceUses> {
    const held = page.state.catUses;
    if (!part || !held) return data.catalogRefs(kind, id);
    if (part === 'classes') {
      const { classes, classNext } = await data.catalogRefs(kind, id, { part, classAfter: held.classNext });
      return { ...held, classes: [...held.classes, ...classes], classNext };
    }
    const { sessions, sessNext } = await data.catalogRefs(kind, id, { part, sessAfter: held.sessNext });
    return { ...held, sessions: [...held.sessions, ...sessions], sessNext };
  },
  failure: (error) => `Không đọc được lớp / buổi đang tham chiếu (chưa phải “không có”): ${causeOf(error)}`,
  done: (page, catUses) => page.setState({ catUses }),
});

export const methods = {
  catOpenStatus(this: Portal, kind: PlaceKind, { id, name = '' }: PlaceRow, status: Campus['status']): void {
    this.setState({ catStat: { kind, id, name, status }, catUses: null, catStatErr: '' });
    uses(this).forget();
    if (status === 'inactive') uses(this).want({ kind, id });
    this.openModal('catalogStatus');
  },

  catRefs(this: Portal, part: Part): void {
    const { catStat } = this.state;
    if (!catStat || uses(this).busy) return;
    uses(this).forget();
    uses(this).want({ kind: catStat.kind, id: catStat.id, part });
  },

  catSetStatus(this: Portal): void {
    const { catStat } = this.state;
    if (!catStat) return;
    save(this, {
      busy: 'catStatBusy',
      prefix: 'cst',
      content: catStat,
      changes: async (data, _, isWritten) => {
        const stored = await data.getCatalogDoc(catStat.kind, catStat.id);
        const name = text(stored?.name);
        if (!stored) return [];
        if (isWritten && isStopped(stored) !== stops(this))
          return [{ label: 'Trạng thái', stored: statusWord(stored) }];
        if (isSame(name, catStat.name)) return [];
        this.setState({ catStat: { ...catStat, name } });
        return [{ label: 'Tên', stored: name }];
      },
      ask: (data, { kind, id, status }, { opId }) => data.catalogSetStatus(kind, id, status, opId),
      done: () =>
        this.catalogChanged(
          `Đã ${verb(this).toLowerCase()} ${catStat.name}. Lịch và lớp không tự đổi.`,
          catStat,
        ),
      failed: (error) => this.setState({ catStatErr: reasonOf(error, 'Chưa lưu được.') }),
      reread: () => this.reloadPlaces(),
    });
  },
};

function consequence({ kind, name, status }: Change): string {
  if (status === 'active') return `Khôi phục “${name}”: chọn mới được trở lại. Lịch không tự đổi.`;
  const closed =
    kind === 'room' ? 'không chọn mới phòng này.' : 'không chọn mới cơ sở và mọi phòng thuộc cơ sở này.';
  return `Ngừng dùng “${name}”: không xóa, không đổi lịch sử; ${closed} Lớp / buổi đang dùng giữ nguyên — xem danh sách dưới đây và tự xử lý (hệ thống không tự hủy / dời).`;
}

export function bindings(page: Portal) {
  const { catStat, catUses, catStatBusy: busy, catStatErr: error } = page.state;
  const { classes = [], sessions = [], classNext, sessNext }: Partial<PlaceUses> = catUses ?? {};
  return {
    placeStatus: {
      consequence: catStat ? consequence(catStat) : '',
      stops: stops(page),
      read: uses(page),
      classes: classes.map(({ id, programName, status }) =>
        joined(id, programName, status && classStatusLabel(status)),
      ),
      sessions: sessions.map(({ date, slot, classId }) => `${dayFirst(date)} ${slot} · lớp ${classId}`),
      isUnused: catUses !== null && classes.length + sessions.length === 0,
      hasMoreClasses: Boolean(classNext),
      hasMoreSessions: Boolean(sessNext),
      moreClasses: () => page.catRefs('classes'),
      moreSessions: () => page.catRefs('sessions'),
      label: verb(page),
      look: stops(page) ? 'lms-btn-err' : 'lms-btn-navy',
      busy,
      error,
      save: () => page.catSetStatus(),
    },
  };
}
