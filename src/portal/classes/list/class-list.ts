import { dotted, initials } from '../../../common/words';
import type { ClassRow } from '../../../provider/contract';
import { classIdOf } from '../../frame/rights/class-rows';
import { classSizes } from '../../kit/class-sizes';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import { stageOf } from '../../kit/stage';
import type { Pages, Portal } from '../../portal';
import { programs } from '../words';
import { closeTeacherFilter, teacherFilter } from './teacher-filter';

const PER_PAGE = 25;

export const pages: Pages = ['adminClasses'];

export const state = { classTeacherOpen: false, classListStaffLabel: '' };

const classes = pagedList({
  filters: { q: '', programId: '', status: '', staffUid: '' },
  ask: (data, filters, cursor) => data.listClassesPage({ ...filters, limit: PER_PAGE, cursor }),
  failure: (error) => reasonOf(error, 'Chưa tải được danh sách lớp.'),
  done(page, { rows }) {
    page.rememberClasses(rows);
    page.canTenNguoiDung(rows.flatMap(({ staffUids = [] }) => staffUids));
  },
  delayMs: 300,
  watch: ['_req'],
});

type Filters = ReturnType<typeof classes>['filters'];

/** What could not be counted shows as a dash, so these three have no sentence for a failure. */
const uncounted = { failure: () => '—', watch: ['_req'] } as const;

const totals = keyedLoad({
  ...uncounted,
  ask: (data, statuses: readonly string[]) =>
    Promise.all(statuses.map((status) => data.countClasses({ status }))),
});

const matches = keyedLoad({ ...uncounted, ask: (data, filters: Filters) => data.countClasses(filters) });

const seats = keyedLoad({ ...uncounted, ask: classSizes });

const counted = <Answer>({ answer, error }: { answer: Answer | null; error: string }) =>
  error ? null : answer;

export function updated(page: Portal): void {
  const list = classes(page);
  list.want();
  totals(page).want(['', 'open', 'recruiting', 'studying']);
  page.wantLearners();
  if (list.busy) return;
  matches(page).want({ ...list.filters, q: list.filters.q.trim() });
  seats(page).want(list.rows.length > 0 ? list.rows.map(classIdOf) : null);
}

export const onEscape = (page: Portal) =>
  page.state.page === 'adminClasses' && page.state.classTeacherOpen
    ? () => closeTeacherFilter(page)
    : undefined;

/** The panel may stand far below the list, so the eye is led there along with the keyboard. */
function choose(page: Portal, code: string): void {
  page.focusClass(code);
  page.forceUpdate(() => {
    const panel = document.getElementById('oe-class-panel');
    page.focusNew(panel);
    panel?.querySelector('h2')?.scrollIntoView({ block: page.state.narrow ? 'start' : 'nearest' });
  });
}

function initialsOf(names: string): string {
  return !names || names.startsWith('Đang tải') ? '–' : initials(names.split(',')[0]);
}

function rowsOf(page: Portal, records: readonly ClassRow[]) {
  const teachers = records.flatMap(({ staffUids = [] }) => staffUids.map((uid) => page.nguoiDung(uid)));
  const rows = globalThis.OEPeople?.classListRows(records, teachers, null, counted(seats(page))) ?? [];
  return rows.map(({ code, programId, name, sched, room, staffNames, seats, capacity, status, state }) => ({
    id: code,
    name,
    stage: stageOf(programId),
    teachers: staffNames || 'Chưa gán giáo viên',
    initials: initialsOf(staffNames),
    seats: capacity ? `${seats} / ${capacity}` : `${seats}`,
    fill: capacity ? { percent: Math.min(100, Math.round((seats / capacity) * 100)) } : null,
    // Each day with its hours on a line of its own.
    sched: sched.replace(/(:\d\d), /g, '$1,\n') || 'Chưa có lịch',
    room: room || 'Chưa có phòng',
    line: dotted(name, sched, staffNames || 'chưa gán GV'),
    state,
    tone: ['open', 'recruiting', 'studying'].includes(status) ? 'ok' : 'warn',
    isChosen: code === page.state.classEditCode,
    choose: () => choose(page, code),
    edit: () => page.openClassForm(code),
    materials: () => page.openClass(code),
  }));
}

function figuresOf(page: Portal) {
  const [total = null, legacyOpen = null, recruiting = null, studying = null] = counted(totals(page)) ?? [];
  const isCounted = legacyOpen !== null && recruiting !== null && studying !== null;
  return { total, recruiting, open: isCounted ? legacyOpen + recruiting + studying : null };
}

function filterSummary(page: Portal, { programId, status, staffUid }: Filters): string {
  const set = dotted(
    programId && `khóa ${page.progName(programId)}`,
    status && globalThis.OEClassOps?.statusLabel(status),
    staffUid && (page.state.classListStaffLabel || 'giáo viên đã chọn'),
  );
  return set ? `Đang lọc: ${set}` : 'Bộ lọc';
}

export function bindings(page: Portal) {
  const { classNotice, modal, narrow, midWidth } = page.state;
  const list = classes(page);
  const { total, open, recruiting } = figuresOf(page);
  const match = counted(matches(page));
  const matching = match === null ? '' : `${match} lớp khớp`;
  const { length: shown } = list.rows;
  const before = (list.pageNo - 1) * PER_PAGE;
  const meta = dotted(
    `Trang ${list.pageNo}`,
    `${shown} lớp trên trang`,
    matching,
    total !== null && `tổng ${total} lớp`,
    list.filters.q.trim() && 'tìm theo đầu mã lớp',
    list.busy && 'đang tải…',
  );
  const { length: programCount } = programs();
  const stat = dotted(programCount && `${programCount} khóa`, `${open ?? '—'} lớp đang mở`);
  return {
    classList: {
      list,
      rows: rowsOf(page, list.rows),
      asCards: narrow && !midWidth,
      lead: narrow
        ? ''
        : 'Chọn một lớp để xem sĩ số và ghi danh. Tạo, sửa lớp và ghi danh mở trong hộp thoại.',
      notice: modal === 'class' ? null : classNotice,
      stat: list.answer || list.error ? stat : 'Đang tải danh sách lớp…',
      figures: { total: total ?? '—', open: open ?? '—', recruiting: recruiting ?? '—' },
      programs: programs().map(({ id }) => ({ id, label: page.progName(id) })),
      teacher: teacherFilter(page, list.filters.staffUid, (staffUid) => list.filter({ staffUid })),
      meta: dotted(
        filterSummary(page, list.filters),
        list.answer ? meta : list.busy && 'Đang tải danh sách…',
      ),
      range: shown === 0 ? '0 lớp' : `${before + 1}–${before + shown}${matching && ` / ${matching}`}`,
      nothing:
        (total ?? list.filtered)
          ? 'Không có lớp khớp. Thử bỏ bớt điều kiện hoặc bấm Xóa lọc.'
          : 'Chưa có lớp nào. Bấm “Tạo lớp mới” ở đầu danh sách để thêm lớp.',
      clearFilters() {
        page.setState({ classTeacherOpen: false, classListStaffLabel: '' });
        list.clearFilters();
        document.getElementById('oe-class-search')?.focus();
      },
      create: () => page.openClassForm(),
      startWizard: () => page.wzOpen(),
      enrol: () => page.openEnroll(),
    },
  };
}
