/** Adds a campus or a room, or changes one. */
import { mapped } from '../../../common/record';
import { text } from '../../../common/text';
import type { CampusInput, PlaceKind, PlaceRow, RoomInput } from '../../../provider/contract';
import { opens } from '../../frame/dialog/kinds';
import { form } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { saveRecord } from '../../kit/save-record';
import type { Dialogs, Portal } from '../../portal';
import { campusLabel, isStopped, placeWord } from './words';

interface State {
  /** A new record has no id yet. */
  readonly catEdit: (PlaceRow & { readonly kind: PlaceKind }) | null;
  readonly catEditBusy: boolean;
  readonly catEditErr: string;
}

export const state: State = { catEdit: null, catEditBusy: false, catEditErr: '' };
export const shows = opens('catalogEdit');

const placeForm = form({
  campusId: 'oe-cat-campus',
  code: 'oe-cat-code',
  name: 'oe-cat-name',
  capacity: 'oe-cat-capacity',
  legacyNames: 'oe-cat-legacy',
  address: 'oe-cat-address',
});

export const dialogs: Dialogs<'catalogEdit'> = {
  catalogEdit: {
    title: ({ state: { catEdit } }) => `${catEdit?.id ? 'Sửa' : 'Thêm'} ${placeWord(catEdit?.kind)}`,
    lead: 'Mã không trùng (phòng: không trùng trong cơ sở). Đổi tên / mã giữ nguyên bản ghi và chống trùng lịch.',
    size: 's',
    kicker: 'Thiết lập',
    fill: ({ state: { catEdit } }) => placeForm.fill(shownIn(catEdit)),
  },
};

const RENAMED =
  ' Nhãn trên lớp / buổi đã xếp giữ như lúc gán (không tự ghi lại); chống trùng vẫn theo mã bản ghi.';

const shownIn = (row: Partial<PlaceRow> | null) => ({ ...row, legacyNames: row?.legacyKeys?.join('; ') });

type Typed = ReturnType<typeof placeForm.read>;

function entry(
  kind: PlaceKind,
  id: string,
  { code, name, address, ...room }: Typed,
): CampusInput | RoomInput {
  return kind === 'room' ? { kind, id, code, name, ...room } : { kind, id, code, name, address };
}

export const methods = {
  catOpenEdit(this: Portal, kind: PlaceKind, row: PlaceRow): void {
    this.setState({ catEdit: { ...row, kind }, catEditErr: '' });
    this.openModal('catalogEdit');
  },

  catSave(this: Portal): void {
    const { catEdit } = this.state;
    if (!catEdit) return;
    const { kind, id } = catEdit;
    const typed = placeForm.read();
    const place = entry(kind, id, typed);
    const rules = globalThis.OECatalog;
    const checked = place.kind === 'room' ? rules?.validateRoom(place) : rules?.validateCampus(place);
    this.setState({ catEditErr: checked?.reason ?? '' });
    if (checked?.ok === false) return;
    const stored = shownIn({ ...checked?.value });
    saveRecord(this, {
      busy: 'catEditBusy',
      prefix: 'cat',
      id,
      // As they are stored, or the next save would take them for a colleague's change.
      typed: mapped(typed, (value, name) => (name in stored ? text(stored[name]) : value)),
      form: placeForm,
      read: async (data, placeId) => shownIn(await data.getCatalogDoc(kind, placeId)),
      ask: (data, edited, attempt) => data.catalogSave(entry(kind, attempt.id, edited), attempt.opId),
      done: ({ created, renamed }) =>
        this.catalogChanged(
          `${created ? 'Đã thêm' : 'Đã lưu'} ${placeWord(kind)} ${place.name}.${renamed ? RENAMED : ''}`,
          { ...checked?.value, id },
        ),
      failed: (error) => this.setState({ catEditErr: reasonOf(error, 'Chưa lưu được.') }),
      reread: () => this.reloadPlaces(),
    });
  },
};

/** A room keeps its own campus, also one that is stopped or lies beyond the loaded ones. */
function campusChoices({ catCampuses, catEdit }: Portal['state']) {
  const own = catEdit?.id ? catEdit.campusId : '';
  const choices = catCampuses
    .filter((campus) => !isStopped(campus) || campus.id === own)
    .map((campus) => ({ id: campus.id, label: campusLabel(campus) }));
  return own && !choices.some(({ id }) => id === own) ? [...choices, { id: own, label: own }] : choices;
}

export function bindings(page: Portal) {
  const { catEdit, catEditBusy: busy, catEditErr: error } = page.state;
  return {
    placeForm: {
      isRoom: catEdit?.kind === 'room',
      exists: Boolean(catEdit?.id),
      campuses: campusChoices(page.state),
      label: catEdit?.id ? 'Lưu thay đổi' : `Thêm ${placeWord(catEdit?.kind)}`,
      busy,
      error,
      save: () => page.catSave(),
    },
  };
}
