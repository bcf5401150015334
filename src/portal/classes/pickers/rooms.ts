import { text } from '../../../common/text';
import type { ClassPlace, ClassRow, PlaceRow } from '../../../provider/contract';
import type { Campus, ClassRecord, Room } from '../../../records';
import { keyedLoad } from '../../kit/keyed-load';
import { begin, causeOf, load } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { placeOf } from '../words';

/** The class form, the wizard, a session, a series, a make-up, a bulk move. */
export type RoomTarget = 'class' | 'wz' | 'sess' | 'ser' | 'mk' | 'bm';

export interface ChosenRoom {
  readonly roomId: Room['id'];
  readonly campusId: Campus['id'];
  readonly room: string;
  readonly campusLabel: string;
  readonly capacity: number | null;
  /** Empty until the catalogue has answered. */
  readonly status: '' | Room['status'] | 'missing';
}

interface RoomChoice {
  readonly target: RoomTarget;
  readonly sel: ChosenRoom | null;
  /** The room that the dialog opened with. */
  readonly orig: Room['id'] | '';
  /** The room that was typed by hand, where the record has none of the catalogue. */
  readonly legacy: string;
}

interface State {
  /** One for the whole page: it belongs to the dialog that opened it last. */
  readonly pk: RoomChoice | null;
}

export const state: State = { pk: null };

export const fields = { _pkReq: 0 };

const campuses = keyedLoad({
  ask: (data, status: 'active') => data.listCatalogPage({ kind: 'campus', status, limit: 50 }),
  failure: (error) => `Chưa đọc được danh mục cơ sở: ${causeOf(error)}`,
  watch: ['_pkReq'],
});

const rooms = pagedList({
  filters: { q: '', campusId: '' },
  ask: (data, filters, after) =>
    data.listCatalogPage({ kind: 'room', status: 'active', ...filters, after, limit: 20 }),
  failure: (error) => `Không tải được danh mục phòng (chưa phải “không có phòng”): ${causeOf(error)}`,
});

export const methods = {
  /** `current` is the record that is being changed; `legacy` its hand-typed room. */
  pkOpen(this: Portal, target: RoomTarget, current?: ClassPlace | null, legacy = ''): void {
    const roomId = text(current?.roomId);
    const sel: ChosenRoom | null = current?.roomId
      ? { ...placeOf(current), capacity: null, status: '' }
      : null;
    this.setState({ pk: { target, sel, orig: roomId, legacy } });
    const still = begin(this, '_pkReq');
    campuses(this).want('active');
    rooms(this).forget();
    rooms(this).clearFilters();
    if (roomId)
      load(still, (data) => data.getCatalogDoc('room', roomId), {
        done: (room) =>
          this.setState(({ pk }) =>
            pk?.sel?.roomId === roomId ? { pk: { ...pk, sel: asCatalogued(pk.sel, room) } } : {},
          ),
      });
  },

  pkPatch(this: Portal, patch: Partial<RoomChoice>): void {
    this.setState(({ pk }) => (pk ? { pk: { ...pk, ...patch } } : {}));
  },

  /** Null also when the picker is another dialog's. */
  pkChosen(this: Portal, target: RoomTarget): ChosenRoom | null {
    const { pk } = this.state;
    return pk?.target === target ? pk.sel : null;
  },

  /** What a write sends. Without a choice the id is empty, and the hand-typed room counts. */
  pkRoomFields(this: Portal, target: RoomTarget): { roomId: string; campusId?: string } | null {
    const { pk } = this.state;
    if (pk?.target !== target) return null;
    return pk.sel ? { roomId: pk.sel.roomId, campusId: pk.sel.campusId } : { roomId: '' };
  },

  /** For the part `room-picker`. The class is the one that the room should hold; `changed` hears of each choice. */
  pkVals(this: Portal, classId: ClassRecord['code'] = '', changed?: () => void) {
    const { pk } = this.state;
    const list = rooms(this);
    const { answer, error: campusError } = campuses(this);
    const campusOf = (room: PlaceRow) => answer?.rows.find(({ id }) => id === room.campusId);
    const offered = list.rows.filter((room) => !answer || campusOf(room));
    const choose = (sel: ChosenRoom | null) => {
      this.pkPatch({ sel });
      this.markEdited();
      changed?.();
    };
    return {
      list,
      line: currentLine(pk),
      notes: [...warnings(pk, this.lastKnownClass(classId)), campusError].filter(Boolean).join(' '),
      campuses: (answer?.rows ?? []).map(({ id, name, code }) => ({ id, label: `${name} (${code})` })),
      rows: offered.map((room) => {
        const campusLabel = text(campusOf(room)?.name);
        const seats = room.capacity ? ` · ${room.capacity} chỗ` : '';
        return {
          label: `${campusLabel || 'Cơ sở ?'} · ${room.name} (${room.code})${seats}`,
          chosen: room.id === pk?.sel?.roomId,
          pick: () => choose(asCatalogued(placeOf({ ...room, roomId: room.id, campusLabel }), room)),
        };
      }),
      none: list.answer !== null && offered.length === 0 && !list.busy && !list.error,
      hasChoice: Boolean(pk?.sel),
      clear: () => {
        choose(null);
        // The button goes with the choice, and would take the keyboard's place with it.
        document.getElementById('oe-room-search')?.focus();
      },
    };
  },
};

function asCatalogued(place: ReturnType<typeof placeOf>, room: PlaceRow | null): ChosenRoom {
  if (!room) return { ...place, capacity: null, status: 'missing' };
  const { name, capacity = null, status = 'active' } = room;
  return { ...place, room: name || place.room, capacity, status };
}

function currentLine(pk: RoomChoice | null): string {
  if (!pk?.sel)
    return pk?.legacy ? `Phòng ghi tay: ${pk.legacy} — chưa gắn danh mục` : 'Chưa chọn phòng danh mục';
  const { campusLabel, room, capacity } = pk.sel;
  return `Đã chọn: ${campusLabel && `${campusLabel} · `}${room}${capacity ? ` (sức chứa ${capacity})` : ''}`;
}

/** None of them stands in the way of a save. */
function warnings(pk: RoomChoice | null, cls: ClassRow | null): (string | false)[] {
  if (!pk?.sel) return [];
  const { status, capacity, roomId } = pk.sel;
  return [
    status === 'inactive' &&
      'Phòng này đang ngừng dùng — giữ được cho lớp / buổi đã gán, không chọn mới được.',
    status === 'missing' && 'Phòng không còn trong danh mục — chọn phòng khác.',
    capacity && cls ? crowding(cls, capacity) : '',
    pk.target === 'class' &&
      cls !== null &&
      roomId !== pk.orig &&
      'Đổi phòng mặc định chỉ áp cho lớp — các buổi đã xếp giữ phòng riêng, không tự đổi.',
  ];
}

function crowding({ studentUids = [], capacity = 0 }: ClassRow, seats: number): string {
  if (studentUids.length > seats)
    return `Sĩ số lớp hiện tại ${studentUids.length} vượt sức chứa phòng ${seats} — chỉ cảnh báo, không tự đổi sức chứa lớp.`;
  return capacity > seats ? `Sức chứa lớp ${capacity} lớn hơn sức chứa phòng ${seats} — chỉ cảnh báo.` : '';
}
