/*
 * Runs the dialog in which one learner is enrolled, has their place reserved, or is moved to
 * another class. The bindings build three pickers, for class, learner and target class, whose
 * choices land in the page state; the do methods read them from there, let isReady check them and
 * pass them to the shared writes. The outcome comes back through enrollNotice, the same field that
 * isReady uses for its refusals. The source class is the page's own classEditCode, so choosing it
 * here changes it for the other screens that read it too.
 */
import { text } from '../../../common/text';
import { moreOf, Picker } from '../../frame/dialog/picker';
import { causeOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { pagedList } from '../../kit/paged-list';
import type { Dialogs, Portal } from '../../portal';
import { NO_RIGHT } from '../words';

export const state = {
  pickEnrollClassQ: '',
  pickEnrollHvQ: '',
  enrollStudentId: '',
  pickEnrollToClassQ: '',
  enrollToClassId: '',
};

/** Learners without an account, of whom the page has read only the first. */
const unregistered = pagedList({
  filters: { q: '' },
  // An empty search yields no rows without a call to the server.
  ask: async (data, { q }) => (q ? data.searchPeoplePage({ q, limit: 50 }) : { rows: [] }),
  failure: (error) => `Chưa tải được danh sách học viên: ${causeOf(error)}`,
  done: (page, { rows }) => page.nhoHoSo(rows),
  delayMs: 280,
});

export const dialogs: Dialogs<'enroll'> = {
  enroll: {
    title: 'Ghi danh học viên',
    lead: 'Chọn lớp và học viên, hoặc chuyển lớp cho học viên đang học.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    fill(page) {
      // Without a class the learner search is not the next step, so the focus is left alone.
      if (!page.state.classEditCode) return;
      // With the class chosen already, the next thing to type is a name, in the place of the last learner's.
      const search = document.querySelector<HTMLInputElement>('#oe-enroll-student-search');
      search?.focus();
      search?.select();
    },
  },
};

/** Whether the write may go out; else the dialog says why not. */
function isReady(page: Portal, choices: readonly string[], missing: string): boolean {
  // A missing choice is named before a missing right. With all choices made and the right present,
  // `reason` is false and no notice is set.
  const reason = choices.includes('') ? missing : !page.mayWriteClasses() && NO_RIGHT;
  if (reason) page.setState({ enrollNotice: notice(reason, 'danger') });
  return !reason;
}

export const methods = {
  openEnroll(this: Portal): void {
    const { classEditCode, fbRosterClass } = this.state;
    // Clears what an earlier write or a half-confirmed roster row left behind, since both are
    // shared with the roster.
    this.setState({ enrollNotice: null, rosterAsk: '' });
    // The roster is read again only if the one held belongs to another class.
    if (fbRosterClass !== classEditCode) this.loadClassRoster(classEditCode);
    this.openModal('enroll');
  },

  async doEnroll(this: Portal): Promise<void> {
    const { classEditCode: classId, enrollStudentId: key } = this.state;
    // No `shown` status is passed, so enrolmentNews compares nothing before the write is sent; it
    // looks at the stored enrolment only once a write may have gone through.
    if (isReady(this, [classId, key], 'Chọn lớp và học viên.')) await this.runEnroll(classId, key);
  },

  async doReserve(this: Portal): Promise<void> {
    const { classEditCode: classId, enrollStudentId: key } = this.state;
    // Uses the same write as the roster's own button. The target class plays no part, so it may be
    // empty.
    if (isReady(this, [classId, key], 'Chọn lớp và học viên đang học để bảo lưu.'))
      await this.confirmRosterChange(classId, key, 'reserved', {
        okText: 'Đã bảo lưu.',
        errText: 'Không bảo lưu được.',
      });
  },

  async doTransfer(this: Portal): Promise<void> {
    const { classEditCode: from, enrollToClassId: to, enrollStudentId: key } = this.state;
    // All three must be chosen; the first is the class that the learner leaves, and the outcome is
    // shown only while that class is still in view.
    if (isReady(this, [from, to, key], 'Chọn lớp nguồn, lớp đích và học viên.'))
      await this.runTransfer(from, to, key);
  },
};

export const shows = (page: Portal): boolean => page.state.modal === 'enroll';

/**
 * Asks for the data behind all three pickers. The two class pickers are named apart because each
 * has its own query and hits.
 */
export function updated(page: Portal): void {
  page.wantClasses('enroll');
  page.wantClasses('enrollTo');
  page.wantLearners();
}

function classSource(
  page: Portal,
  picker: 'enroll' | 'enrollTo',
  field: 'pickEnrollClassQ' | 'pickEnrollToClassQ',
) {
  // OEPicker is a global that may be absent; the list is then empty instead of the dialog failing.
  const rules = globalThis.OEPicker;
  return {
    items: () => rules?.fromClasses(page.classPickSource(picker)) ?? [],
    query: page.state[field],
    error: page.clsHits(picker).error,
    // The text is kept for the input and also passed on under the picker's name, so a search for
    // the target does not disturb the one for the source.
    search(query: string) {
      page.setState({ [field]: query });
      page.onClassPickQ(picker, query);
    },
    // A class that the page does not know is labelled from its bare code.
    nameOf: (code: string) => text(rules?.classLabel(page.lastKnownClass(code) ?? { code })),
  };
}

export function bindings(page: Portal) {
  const { state } = page;
  return {
    enrolment: {
      classes: new Picker(page, {
        ...classSource(page, 'enroll', 'pickEnrollClassQ'),
        chosen: state.classEditCode,
        none: 'Chưa chọn lớp',
        // Goes through focusClass instead of setting a field, since this choice is the class in
        // view for the whole page.
        choose: (code) => page.focusClass(code),
        more: () => moreOf('lớp khác khớp trên máy chủ (tìm theo đầu mã lớp)'),
        hasMore: () => page.clsHits('enroll').hasMore,
      }),
      learners: new Picker(page, {
        // Joins two sources, the learners the page offers and the people in fbPeople, which is why
        // `error` below looks at two places.
        items: () => globalThis.OEPicker?.fromEnrollSubjects(page.hocVienChonDuoc(), state.fbPeople) ?? [],
        query: state.pickEnrollHvQ,
        chosen: state.enrollStudentId,
        none: 'Chưa chọn học viên',
        people: true,
        error: page.learnerSourceError() || unregistered(page).error,
        // One change of the text feeds three things: the input, the page's own learner search and
        // the search for people without an account, which waits 280 ms.
        search(pickEnrollHvQ) {
          page.setState({ pickEnrollHvQ });
          page.hoanLichTimHocVien(pickEnrollHvQ);
          unregistered(page).type({ q: pickEnrollHvQ });
        },
        choose: (enrollStudentId) => page.setState({ enrollStudentId }),
        more: (remain) => `Còn ${remain} người nữa. Gõ thêm đầu họ tên hoặc email để tìm đúng người.`,
      }),
      targets: new Picker(page, {
        ...classSource(page, 'enrollTo', 'pickEnrollToClassQ'),
        chosen: state.enrollToClassId,
        says: 'Đích: ',
        none: 'Chưa chọn lớp đích',
        // Unlike the source, the target is a plain field of this dialog and does not move the
        // class in view.
        choose: (enrollToClassId) => page.setState({ enrollToClassId }),
      }),
      notice: state.enrollNotice,
      busy: state.enrollBusy,
      saveLabel: state.enrollBusy ? 'Đang gửi…' : 'Ghi danh',
      enrol: () => page.doEnroll(),
      reserve: () => page.doReserve(),
      transfer: () => page.doTransfer(),
    },
  };
}
