/** People records are made, renamed, archived and restored; never deleted, and never merged. */
import { normalizePhone, type PersonField } from '../../../common/centre/person-fields';
import { newsIn } from '../../../common/edits';
import { fields as fieldsOf, filled } from '../../../common/record';
import { collapsed, fold, text } from '../../../common/text';
import type { DataOperations, PersonPatch, Row, UserRow } from '../../../provider/contract';
import type { Person } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { whileSignedIn } from '../../kit/asking';
import { form } from '../../kit/form';
import { causeOf, load, reasonOf, refusalOf, tellsAll } from '../../kit/load';
import { notice } from '../../kit/notice';
import { reveal } from '../../kit/reveal';
import { save } from '../../kit/save';
import { saveRecord } from '../../kit/save-record';
import type { Dialogs, Portal } from '../../portal';
import { recordIdsOf } from '../families/rows';

type Typed = Readonly<Record<PersonField | 'kind', string>>;

interface Draft {
  readonly peopleOpError: string;
  readonly peopleFieldError: string;
  /** The name and phone that were compared already: warned of or not, they may be saved. */
  readonly peopleDupOk: string;
  readonly peopleDupHits: readonly Readonly<{ key: string; label: string }>[];
}

const untouched: Draft = { peopleOpError: '', peopleFieldError: '', peopleDupOk: '', peopleDupHits: [] };

export const state = { ...untouched, peopleEditId: '', peopleOpBusy: false, peopleDupBusy: false };
export const shows = opens('people');

/** The first try had lost its answer, and the person then chose the other kind. */
const KIND_STAYS =
  'Hồ sơ đã được lưu từ lần bấm trước, và loại hồ sơ không đổi được. Chọn lại loại cũ rồi bấm lưu; nếu lưu nhầm loại, hãy lưu trữ hồ sơ đó và thêm hồ sơ mới.';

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
      recordForm.fill(shownIn(fbPeople?.find(({ id }) => id === peopleEditId) ?? { kind: peopleTab })),
  },
};

/** Older records hold a phone with its blanks. */
const shownIn = (record: Partial<Person>) => ({ ...record, phone: normalizePhone(record.phone) });

const factsOf = ({ name = '', phone }: Partial<Person>) => ({
  'Họ tên': name,
  'Điện thoại': normalizePhone(phone),
});

async function storedRecord(data: DataOperations, wanted: Person['id']): Promise<Row<Person>> {
  const { rows } = await data.searchPeoplePage({ q: wanted, limit: 5 });
  const stored = rows.find(({ id }) => id === wanted);
  if (!stored) throw new Error('Không tìm thấy hồ sơ.');
  return stored;
}

export const methods = {
  /** Without an id, for a new record. */
  openPeopleForm(this: Portal, peopleEditId: Person['id']): void {
    this.setState({ ...untouched, peopleEditId, peopleOpNotice: null });
    this.openModal('people');
  },

  doCreatePeople(this: Portal): void {
    const { peopleEditId } = this.state;
    const { name, phone, kind } = recordForm.read();
    // As they are stored, or the next save would take them for a colleague's change.
    const typed = { name: collapsed(name), phone: normalizePhone(phone), kind };
    this.setState({
      peopleFieldError: typed.name ? '' : 'Nhập họ tên trước khi lưu.',
      ...(!typed.name && { peopleOpError: '' }),
    });
    if (!typed.name) recordForm.refuse('name');
    else if (!globalThis.OEAuth?.data.peopleUpsert)
      this.setState({ peopleOpError: 'Chưa nối được dịch vụ hồ sơ, không lưu được.' });
    else if (peopleEditId || comparedAs(typed) === this.state.peopleDupOk)
      saveTyped(this, peopleEditId, typed);
    else compareAndSave(this, typed);
  },

  /** Only a people record is archived: an account that is selected has none. */
  patchSelectedPerson(this: Portal, patch: Required<Pick<PersonPatch, 'archived'>>): void {
    const refuse = (said: string) => this.setState({ peopleOpNotice: notice(said, 'danger') });
    const [peopleId] = recordIdsOf([this.state.peoplePick]);
    if (!peopleId) {
      refuse('Chưa có hồ sơ nghiệp vụ để lưu trữ hoặc sửa.');
      return;
    }
    const shown = this.state.fbPeople?.find(({ id }) => id === peopleId);
    save(this, {
      busy: 'peopleOpBusy',
      prefix: 'u',
      content: { peopleId, ...patch },
      changes: async (data) => {
        const stored = await storedRecord(data, peopleId);
        const facts = factsOf(stored);
        const news = newsIn(facts, factsOf(shown ?? stored));
        if (news.length > 0) this.nhoHoSo([stored]);
        return news.map((label) => ({ label, stored: facts[label] }));
      },
      ask: (data, change, { opId }) => data.peopleUpsert({ opId, ...change }),
      done: () => {
        // The record may lie beyond the page that is read again.
        this.nhoHoSo([{ id: peopleId, ...patch }]);
        this.setState({
          peopleOpNotice: notice(
            patch.archived
              ? 'Đã lưu trữ hồ sơ. Không xóa cứng, không đổi liên kết hay quyền đăng nhập.'
              : 'Đã khôi phục hồ sơ. Không tự gắn lại tài khoản hay liên kết cũ.',
          ),
        });
      },
      failed: (error) => refuse(this.loiHoSoNguoiDoc(error, 'Không cập nhật được hồ sơ.')),
      reread: () => this.reloadPeople(),
    });
  },

  /** Why a record could not be changed. */
  loiHoSoNguoiDoc(error: unknown, otherwise: string): string {
    if (tellsAll(error)) return reasonOf(error, otherwise);
    const { code, message } = fieldsOf(error);
    console.warn('[hồ sơ]', text(code) || text(message));
    return /permission|denied/i.test(`${text(code)} ${text(message)}`)
      ? 'Tài khoản này không được phép sửa hồ sơ. Đăng nhập bằng tài khoản quản trị rồi thử lại.'
      : otherwise;
  },

  /** An account opens records, so no page may tie one to a person: every provider refuses, and says why. */
  doPeopleLinkAuth(this: Portal): Promise<void> {
    const refused = (error: unknown) =>
      this.setState({ peopleOpNotice: notice(reasonOf(error, 'Ghép tài khoản chưa mở.'), 'danger') });
    return load(whileSignedIn(this), (data) => data.peopleLinkAuth(), { done: refused, failed: refused });
  },
};

/** Without an id, of a new record. */
function saveTyped(page: Portal, editedId: Person['id'], typed: Typed): void {
  const kind = typed.kind === 'ph' ? 'ph' : 'hv';
  saveRecord(page, {
    busy: 'peopleOpBusy',
    prefix: editedId ? 'u' : 'c',
    id: editedId,
    typed,
    form: recordForm,
    async read(data, id) {
      const stored = await storedRecord(data, id);
      if (!editedId && stored.kind !== kind) throw new Error(KIND_STAYS);
      return shownIn(stored);
    },
    async ask(data, { kind: _, ...person }, { id, opId }) {
      const written = await data.peopleUpsert({ opId, ...(id ? { peopleId: id } : { kind }), ...person });
      return { ...written, ...person };
    },
    madeId: ({ peopleId }) => peopleId,
    done({ peopleId: id, idempotent, name, phone }) {
      // The record may lie beyond the page that is read again.
      page.nhoHoSo([{ id, name, phone, ...(!editedId && { kind }) }]);
      const said = idempotent ? 'Hồ sơ này đã được lưu trước đó' : `Đã lưu hồ sơ ${name}`;
      page.setState({
        ...untouched,
        peoplePick: `p:${id}`,
        peopleOpNotice: notice(editedId ? 'Đã cập nhật hồ sơ.' : `${said} · ${id}.`),
      });
      page.closeModal('done');
      if (!editedId) page.showPeople(kind, name);
    },
    failed: (error) =>
      page.setState({
        peopleOpError: editedId
          ? page.loiHoSoNguoiDoc(error, 'Không cập nhật được hồ sơ.')
          : refusalOf(error, 'Chưa lưu được', 'lỗi không rõ'),
      }),
    reread: () => page.reloadPeople(),
  });
}

/** A name and phone are compared once, or after a lost answer they would warn of the record that this very form has made. */
const comparedAs = ({ name, phone }: Typed): string => JSON.stringify([fold(name), phone.trim()]);

/** The page holds only the people that it has shown, so the server is asked for the name too. */
function compareAndSave(page: Portal, typed: Typed): void {
  save(page, {
    busy: 'peopleDupBusy',
    content: typed.name,
    ask: (data, q) =>
      Promise.all([data.searchPeoplePage({ q, limit: 50 }), data.searchUsersPage({ q, limit: 50 })]),
    done([{ rows: records }, { rows: accounts }]) {
      page.nhoHoSo(records);
      page.ghiNhoNguoiDung(accounts);
      if (!warnOfNamesakes(page, typed, records, accounts)) saveTyped(page, '', typed);
    },
    failed: (error) => page.setState({ peopleOpError: `Chưa lưu được: ${causeOf(error)}` }),
  });
}

/** Answers whether it has warned. */
function warnOfNamesakes(
  page: Portal,
  entry: Typed,
  records: readonly Row<Person>[],
  accounts: readonly UserRow[],
): boolean {
  const peopleDupOk = comparedAs(entry);
  const known = [
    ...[...filled(page.state.fbPeople), ...records].map((record) => ({
      ...record,
      key: `p:${record.id}`,
      code: record.id,
    })),
    ...[...page.dsNguoiDung(), ...accounts].map((account) => ({
      ...account,
      key: `u:${account.uid}`,
      code: text(fieldsOf(account).studentCode) || account.uid,
    })),
  ];
  const each = new Map(known.map((one) => [one.key, one])).values();
  const hits = globalThis.OEPeopleOps?.findDuplicates([...each], entry) ?? [];
  const samePhone = entry.phone.trim() ? ' hoặc cùng điện thoại' : '';
  page.setState(
    hits.length === 0
      ? { ...untouched, peopleDupOk }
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
  const { peopleEditId, peopleOpBusy, peopleDupBusy, peopleOpError, peopleFieldError, peopleDupHits } =
    page.state;
  return {
    personForm: {
      exists: peopleEditId !== '',
      label: peopleEditId ? 'Lưu thay đổi' : 'Lưu hồ sơ',
      busy: peopleOpBusy || peopleDupBusy,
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
