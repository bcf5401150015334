import { toldApart } from '../../../common/lists';
import { entryOf, filled } from '../../../common/record';
import type { RosterRow } from '../../../provider/contract';
import { notice } from '../../kit/notice';
import type { Pages, Portal } from '../../portal';
import { type Change, learnerKey, learnerRow } from '../enrolment/learner-rows';
import { enrolmentStates, unreadRoster } from '../words';

export const pages: Pages = ['adminClasses'];

/** The workspace and the teacher's pages may have changed the class, or read another's roster in its place. */
export function updated(page: Portal): void {
  const { classEditCode } = page.state;
  if (classEditCode) page.wantClassRoster(classEditCode);
}

/** What is confirmed is bound to the class and the roster that showed when the rows were drawn. */
function refusal(page: Portal, classId: string, key: string, { kind }: Pick<Change, 'kind'>): string {
  const { classEditCode, fbRoster, fbRosterAll } = page.state;
  const isTheirs = (row: RosterRow) => learnerKey(row) === key;
  if (classEditCode !== classId) return 'Lớp đang xem đã đổi. Thao tác này không gửi.';
  if (kind !== 'restore')
    return filled(fbRoster).some(isTheirs)
      ? ''
      : 'Học viên không còn trong sĩ số lớp đang xem. Thao tác không gửi.';
  const isReserved = filled(fbRosterAll).some((row) => isTheirs(row) && row.status === 'reserved');
  return isReserved ? '' : 'Ghi danh này không còn ở trạng thái bảo lưu.';
}

function changesOf(page: Portal, classId: string, row: RosterRow): Change[] {
  const { name, status } = row;
  const key = learnerKey(row);
  const change = (kind: Change['kind'], text: string, send: () => void): Change => ({
    kind,
    question: { text, decline: kind === 'restore' ? 'Để sau' : 'Hủy' },
    send() {
      const reason = refusal(page, classId, key, { kind });
      if (reason) page.setState({ enrollNotice: notice(reason, 'danger'), rosterAsk: '' });
      else send();
    },
  });
  if (status === 'reserved')
    return [
      change(
        'restore',
        `Khôi phục ${name} vào lớp ${classId}? Học viên trở lại sĩ số đang học (cần còn chỗ). Điểm, bài nộp, điểm danh giữ nguyên; lớp khác và tài khoản đăng nhập không đổi.`,
        () => page.restoreRoster(classId, key, name),
      ),
    ];
  if (status !== 'active') return [];
  return [
    change('withdrawn', `Rút ${name} khỏi lớp ${classId}? Điểm danh, bài nộp và điểm vẫn được giữ.`, () =>
      page.confirmRosterChange(classId, key, 'withdrawn', {
        okText: `Đã rút ${name}. Bản ghi và điểm danh/bài nộp được giữ.`,
        errText: 'Không rút được.',
        shown: 'active',
      }),
    ),
    change('reserved', `Bảo lưu ${name} ở lớp ${classId}? Học viên không còn trong sĩ số đang học.`, () =>
      page.confirmRosterChange(classId, key, 'reserved', {
        okText: `Đã bảo lưu ${name}.`,
        errText: 'Không bảo lưu được.',
        shown: 'active',
      }),
    ),
  ];
}

function chosenClass(page: Portal, code: string) {
  const { fbRosterClass, fbRoster, fbRosterAll, rosterReadError } = page.state;
  const isHeld = fbRosterClass === code;
  const all = toldApart(isHeld ? filled(fbRosterAll) : []);
  const rowsOf = (rows: readonly RosterRow[]) =>
    rows.map((row) =>
      learnerRow(
        page,
        row,
        entryOf(enrolmentStates, row.status) ?? row.status ?? '',
        changesOf(page, code, row),
      ),
    );
  const history = rowsOf(all.filter(({ status }) => status !== 'active'));
  const cls = page.lastKnownClass(code);
  return {
    code,
    program: cls?.programName ?? page.progName(cls?.programId),
    seats: page.enrollSeatLabel(),
    error: isHeld && rosterReadError ? unreadRoster(code) : '',
    retry: () => page.loadClassRoster(code),
    isLoading: !isHeld || fbRoster === null,
    isEmpty: isHeld && fbRoster?.length === 0 && !rosterReadError,
    learners: rowsOf(all.filter(({ status }) => status === 'active')),
    history: history.length > 0 ? history : null,
    openWorkspace: () => page.openClassWorkspace(code),
    edit: () => page.openClassForm(code),
  };
}

export function bindings(page: Portal) {
  const { classEditCode, enrollNotice, modal } = page.state;
  return {
    classPanel: {
      title: classEditCode ? `Lớp ${classEditCode}` : 'Lớp đang chọn',
      chosen: classEditCode ? chosenClass(page, classEditCode) : null,
      notice: modal === 'enroll' ? null : enrollNotice,
      enrol: () => page.openEnroll(),
      enrolMany: () => page.openBulk(classEditCode),
    },
  };
}
