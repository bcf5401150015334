/** One staff profile in its dialog. It changes neither role nor account nor any right to materials. */
import { hhmm } from '../../../common/clock';
import { Editing } from '../../../common/editing';
import type { AvailabilityInput, StaffProfileInput, UserRow } from '../../../provider/contract';
import type { StaffProfile } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { perActor } from '../../kit/actor';
import { keyedLoad } from '../../kit/keyed-load';
import { causeOf, reasonOf } from '../../kit/load';
import { saveRecord } from '../../kit/save-record';
import type { Dialogs, Portal } from '../../portal';
import { field, joined } from '../directory/table';
import { staffRoleLabel } from './list';
import { type Profile, readProfile, windowsOf } from './stored-profile';

type Draft = Required<Omit<StaffProfileInput, 'uid'>>;
type Kept = Pick<StaffProfile, keyof Draft>;

interface State {
  readonly stFor: UserRow | null;
  /** Null until the stored profile is known: what was not read is never written over. */
  readonly stEdit: Draft | null;
  readonly stBusy: boolean;
  readonly stErr: string;
}

export const state: State = { stFor: null, stEdit: null, stBusy: false, stErr: '' };
export const shows = opens('staffProfile');

const labels = {
  staffCode: 'Mã nhân sự',
  title: 'Chức danh',
  note: 'Ghi chú nội bộ',
  programs: 'Chương trình có thể dạy',
  availability: 'Khoảng có thể nhận lớp',
};

const editing = perActor(
  (page) =>
    new Editing<Kept>(
      (name, stored) => {
        const words = { ...stored, programs: stored.programs.join(', '), availability: windowsOf(stored) };
        return { label: labels[name], stored: words[name] };
      },
      (stored) =>
        page.setState(({ stEdit }) => ({
          stEdit: stEdit && {
            ...stEdit,
            ...stored,
            availability: stored.availability ? windowsIn(stored.availability) : stEdit.availability,
          },
        })),
    ),
);

export const dialogs: Dialogs<'staffProfile'> = {
  staffProfile: {
    title: 'Hồ sơ nhân sự',
    lead: 'Mã, chức danh, chương trình dạy được, khoảng nhận lớp.',
    size: 'm',
    kicker: 'Nhân sự',
  },
};

/** From 1, Monday. */
const DAYS = ['T2', 'T3', 'T4', 'T5', 'T6', 'T7', 'CN'];
const NEW_WINDOW: AvailabilityInput = { from: '', to: '', days: [], start: '', end: '' };

const stored = keyedLoad({
  ask: (data, uid: string) => readProfile(data, uid),
  failure: (error) => `Chưa đọc được hồ sơ (không lưu khi chưa biết bản hiện hành): ${causeOf(error)}`,
  done: (page, profile) => {
    const kept = keptOf(profile);
    editing(page).fill(kept);
    page.setState({ stEdit: draftOf(kept) }, () => document.getElementById('oe-st-code')?.focus());
  },
});

/** Of a profile, or of nobody's yet, what the form edits; its windows' fields in one order, to be compared. */
function keptOf(profile: Profile | null): Kept {
  const { staffCode = '', title = '', note = '', programs = [], availability = [] } = profile ?? {};
  const windows = availability.map(({ from, to, days, startMin, endMin }) => ({
    from,
    to,
    days,
    startMin,
    endMin,
  }));
  return { staffCode, title, note, programs, availability: windows };
}

const windowsIn = (availability: Kept['availability']): Draft['availability'] =>
  availability.map(({ startMin, endMin, ...window }) => ({
    ...window,
    start: hhmm(startMin),
    end: hhmm(endMin),
  }));

const draftOf = ({ availability, ...kept }: Kept): Draft => ({
  ...kept,
  availability: windowsIn(availability),
});

export const methods = {
  stOpen(this: Portal, stFor: UserRow): void {
    this.setState({ stFor, stEdit: null, stErr: '' });
    stored(this).forget();
    stored(this).want(stFor.uid);
    this.openModal('staffProfile');
  },

  stPatch(this: Portal, patch: Partial<Draft>): void {
    this.markEdited();
    this.setState(({ stEdit }) => ({ stEdit: stEdit && { ...stEdit, ...patch } }));
  },

  stSave(this: Portal): void {
    const { stFor: member, stEdit: draft } = this.state;
    if (!member || !draft) return;
    const checked = globalThis.OECatalog?.validateStaff(
      draft,
      globalThis.OE_PROGRAMS?.map(({ id }) => id),
    );
    this.setState({ stErr: checked?.reason ?? '' });
    if (!checked?.value) return;
    saveRecord(this, {
      busy: 'stBusy',
      prefix: 'stp',
      id: member.uid,
      typed: keptOf(checked.value),
      form: editing(this),
      read: async (data, uid) => keptOf(await readProfile(data, uid)),
      ask: async (data, profile, { id: uid, opId }) => {
        await data.staffProfileSave({ uid, ...draftOf(profile) }, opId);
        return profile.staffCode;
      },
      done: (staffCode) => {
        this.closeModal('done');
        this.staffProfileSaved(
          `Đã lưu hồ sơ ${member.name || member.email} (mã ${staffCode}). Vai trò, tài khoản và quyền học liệu không đổi.`,
        );
      },
      failed: (error) => this.setState({ stErr: reasonOf(error, 'Chưa lưu được.') }),
      reread: () => {
        this.forgetStaffProfile(member.uid);
        this.reloadStaffProfiles();
      },
    });
  },
};

function toggled<Value>(held: readonly Value[], value: Value): Value[] {
  return (held.includes(value) ? held.filter((other) => other !== value) : [...held, value]).sort();
}

function windowView(page: Portal, windows: Draft['availability'], window: AvailabilityInput, place: number) {
  const change = (patch: Partial<AvailabilityInput>) =>
    page.stPatch({
      availability: windows.map((other, at) => (at === place ? { ...other, ...patch } : other)),
    });
  const entry = (name: 'from' | 'to' | 'start' | 'end') =>
    field(window[name], (value) => change({ [name]: value }));
  return {
    no: place + 1,
    from: entry('from'),
    to: entry('to'),
    start: entry('start'),
    end: entry('end'),
    days: DAYS.map((label, index) => ({
      label,
      isTicked: window.days.includes(index + 1),
      toggle: () => change({ days: toggled(window.days, index + 1) }),
    })),
    remove(): void {
      page.stPatch({ availability: windows.filter((_, at) => at !== place) });
      document.getElementById('oe-st-add')?.focus();
    },
  };
}

function formView(page: Portal, draft: Draft) {
  const { programs, availability } = draft;
  const entry = (name: 'staffCode' | 'title' | 'note') =>
    field(draft[name], (value) => page.stPatch({ [name]: value }));
  return {
    staffCode: entry('staffCode'),
    title: entry('title'),
    note: entry('note'),
    programs: (globalThis.OE_PROGRAMS ?? []).map(({ id, name }) => ({
      label: `${id} · ${name}`,
      isTicked: programs.includes(id),
      toggle: () => page.stPatch({ programs: toggled(programs, id) }),
    })),
    windows: availability.map((window, place) => windowView(page, availability, window, place)),
    addWindow: () => page.stPatch({ availability: [...availability, NEW_WINDOW] }),
  };
}

export function bindings(page: Portal) {
  const { stFor: member, stEdit: draft, stBusy: busy, stErr: error } = page.state;
  const read = stored(page);
  return {
    staffProfile: {
      who: joined(
        member?.name || member?.email,
        staffRoleLabel(member?.role).toLowerCase(),
        draft && !read.answer && 'chưa có hồ sơ',
      ),
      read,
      form: draft && formView(page, draft),
      busy,
      error,
      isOff: busy || !draft,
      save: () => page.stSave(),
    },
  };
}
