/** People records are made, renamed, archived and restored; never deleted, and never merged. */
import type { PersonField } from '../../../common/centre/person-fields';
import { fields as fieldsOf, filled } from '../../../common/record';
import { fold, text } from '../../../common/text';
import type { PersonPatch } from '../../../provider/contract';
import type { Person } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { whileSignedIn } from '../../kit/asking';
import { form } from '../../kit/form';
import { load, reasonOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { reveal } from '../../kit/reveal';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { recordIdsOf } from '../families/rows';
import type { Kind } from './lists';

type Entry = Readonly<Record<PersonField, string> & { kind: Kind }>;

interface Draft {
  readonly peopleOpError: string;
  readonly peopleFieldError: string;
  /** The name and phone that the administrator was warned of, and may save all the same. */
  readonly peopleDupOk: string;
  readonly peopleDupHits: readonly Readonly<{ key: string; label: string }>[];
}

const untouched: Draft = { peopleOpError: '', peopleFieldError: '', peopleDupOk: '', peopleDupHits: [] };

export const state = { ...untouched, peopleEditId: '', peopleOpBusy: false };
export const shows = opens('people');

const recordForm = form<PersonField | 'kind'>({
  name: 'oe-people-name',
  phone: 'oe-people-phone',
  kind: 'oe-people-kind',
});

export const dialogs: Dialogs<'people'> = {
  people: {
    title: ({ state: { peopleEditId } }) => (peopleEditId ? 'Sửa hồ sơ' : 'Thêm hồ sơ'),
    lead: ({ state: { peopleEditId } }) =>
      peopleEditId
        ? 'Đổi họ tên hoặc số điện thoại của hồ sơ đang chọn.'
        : 'Dành cho học viên hoặc phụ huynh chưa có tài khoản đăng nhập.',
    size: 'm',
    kicker: 'Học viên & phụ huynh',
    fill: ({ state: { fbPeople, peopleEditId, peopleTab } }) =>
      recordForm.fill(fbPeople?.find(({ id }) => id === peopleEditId) ?? { kind: peopleTab }),
  },
};

export const methods = {
  /** Without an id, for a new record. */
  openPeopleForm(this: Portal, peopleEditId: Person['id']): void {
    this.setState({ ...untouched, peopleEditId, peopleOpNotice: null });
    this.openModal('people');
  },

  doCreatePeople(this: Portal): void {
    const { kind, ...typed } = recordForm.read();
    const name = typed.name.trim();
    const { peopleEditId } = this.state;
    this.setState({
      peopleFieldError: name ? '' : 'Nhập họ tên trước khi lưu.',
      ...(!name && { peopleOpError: '' }),
    });
    if (!name) recordForm.refuse('name');
    else if (peopleEditId) this.patchSelectedPerson({ ...typed, name });
    else this.createPersonRecord({ kind: kind === 'ph' ? 'ph' : 'hv', ...typed, name });
  },

  createPersonRecord(this: Portal, entry: Entry): void {
    if (!globalThis.OEAuth?.data.peopleUpsert) {
      this.setState({ peopleOpError: 'Chưa nối được dịch vụ hồ sơ, không lưu được.' });
      return;
    }
    if (warnOfNamesakes(this, entry)) return;
    save(this, {
      busy: 'peopleOpBusy',
      prefix: 'c',
      content: entry,
      ask: (data, person, { opId }) => data.peopleUpsert({ opId, ...person }),
      done: ({ peopleId: id, idempotent }) => {
        const said = idempotent ? 'Hồ sơ này đã được lưu trước đó' : `Đã lưu hồ sơ ${entry.name}`;
        if (id) this.nhoHoSo([{ id, ...entry }]);
        this.setState({
          ...untouched,
          ...(id && { peoplePick: `p:${id}` }),
          peopleOpNotice: notice(`${said}${id ? ` · ${id}` : ''}.`),
        });
        this.closeModal('done');
        this.showPeople(entry.kind, entry.name);
        this.loadPeopleTotals();
      },
      failed: (error) =>
        this.setState({ peopleOpError: `Chưa lưu được: ${reasonOf(error, 'lỗi không rõ')}` }),
    });
  },

  /** Only a people record is changed: an account that is selected has none. */
  patchSelectedPerson(this: Portal, patch: PersonPatch): void {
    const refuse = (said: string) =>
      this.setState(
        this.state.modal === 'people' ? { peopleOpError: said } : { peopleOpNotice: notice(said, 'danger') },
      );
    const [peopleId] = recordIdsOf([this.state.peoplePick]);
    if (!peopleId) {
      refuse('Chưa có hồ sơ nghiệp vụ để lưu trữ hoặc sửa.');
      return;
    }
    save(this, {
      busy: 'peopleOpBusy',
      prefix: 'u',
      content: { peopleId, ...patch },
      ask: (data, change, { opId }) => data.peopleUpsert({ opId, ...change }),
      done: () => {
        // The record may lie beyond the page that is read again.
        this.nhoHoSo([{ id: peopleId, ...patch }]);
        this.setState({ peopleOpNotice: notice(outcomeOf(patch)) });
        if (this.state.modal === 'people') this.closeModal('done');
        this.reloadPeople();
      },
      failed: (error) => refuse(this.loiHoSoNguoiDoc(error, 'Không cập nhật được hồ sơ.')),
    });
  },

  loiHoSoNguoiDoc(error: unknown, otherwise: string): string {
    const { code, message } = fieldsOf(error);
    const cause = `${text(code)} ${text(message)}`;
    console.warn('[hồ sơ]', text(code) || text(message));
    if (/permission|denied/i.test(cause))
      return 'Tài khoản này không được phép sửa hồ sơ. Đăng nhập bằng tài khoản quản trị rồi thử lại.';
    // The cloud's client calls a lost connection `internal`.
    if (/unavailable|network|failed to fetch|functions\/internal/i.test(cause))
      return 'Mất kết nối nên chưa rõ đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại.';
    return otherwise;
  },

  /** An account opens records, so no page may tie one to a person: every provider refuses, and says why. */
  doPeopleLinkAuth(this: Portal): Promise<void> {
    const refused = (error: unknown) =>
      this.setState({ peopleOpNotice: notice(reasonOf(error, 'Ghép tài khoản chưa mở.'), 'danger') });
    return load(whileSignedIn(this), (data) => data.peopleLinkAuth(), { done: refused, failed: refused });
  },
};

function outcomeOf({ archived }: PersonPatch): string {
  if (archived === undefined) return 'Đã cập nhật hồ sơ.';
  return archived
    ? 'Đã lưu trữ hồ sơ. Không xóa cứng, không đổi liên kết hay quyền đăng nhập.'
    : 'Đã khôi phục hồ sơ. Không tự gắn lại tài khoản hay liên kết cũ.';
}

/** Answers whether it has warned. It does so once for a name and phone, and again for any other. */
function warnOfNamesakes(page: Portal, entry: Entry): boolean {
  const peopleDupOk = JSON.stringify([fold(entry.name), entry.phone.trim()]);
  if (peopleDupOk === page.state.peopleDupOk) return false;
  const known = [
    ...filled(page.state.fbPeople).map((record) => ({ ...record, key: `p:${record.id}`, code: record.id })),
    ...page.dsNguoiDung().map((account) => ({
      ...account,
      key: `u:${account.uid}`,
      code: text(fieldsOf(account).studentCode) || account.uid,
    })),
  ];
  const hits = globalThis.OEPeopleOps?.findDuplicates(known, entry) ?? [];
  const samePhone = entry.phone.trim() ? ' hoặc cùng điện thoại' : '';
  page.setState(
    hits.length === 0
      ? untouched
      : {
          peopleDupOk,
          peopleDupHits: hits.map(({ key, name, code }) => ({ key, label: `${name} · ${code}` })),
          peopleOpError: `Có hồ sơ trùng tên${samePhone}. Chọn hồ sơ đã có, hoặc bấm lưu lần nữa để tạo hồ sơ riêng. Không tự hợp nhất.`,
        },
    () => reveal('oe-people-namesakes'),
  );
  return hits.length > 0;
}

export function bindings(page: Portal) {
  const { peopleEditId, peopleOpBusy, peopleOpError, peopleFieldError, peopleDupHits } = page.state;
  return {
    personForm: {
      exists: peopleEditId !== '',
      label: peopleEditId ? 'Lưu thay đổi' : 'Lưu hồ sơ',
      busy: peopleOpBusy,
      error: peopleOpError,
      nameError: peopleFieldError,
      namesakes: peopleDupHits.map(({ key, label }) => ({
        label,
        pick(): void {
          page.setState({ ...untouched, peoplePick: key });
          document.getElementById('oe-people-name')?.focus();
        },
      })),
      save: () => page.doCreatePeople(),
    },
  };
}
