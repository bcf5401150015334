/*
 * Sums up one class: a table of facts, a line of figures and a list of what needs doing. `updated`
 * asks for the figures of the open class, `figuresOf` gathers them, and `bindings` sets them
 * beside the class row that the page already knows. What rests on the class row alone can thus be
 * shown while the figures are still being read.
 */
import { dotted } from '../../../common/words';
import type { ClassRow, DataOperations } from '../../../provider/contract';
import { keyedLoad } from '../../kit/keyed-load';
import type { Portal } from '../../portal';
import { mainTeacher } from '../teachers/terms';
import { addDays, programs, today } from '../words';
import { isHeld, showsTab, tabRead } from './tab';

const ASSIGNMENTS_READ = 50;
const ASSIGNMENTS_COUNTED = 20;

/**
 * Two rounds of requests, as the second needs ids from the first: those of the past sessions for
 * their logs, those of the published assignments for their hand-ins. If one request fails, the
 * whole fails, so no sum is built on half an answer.
 */
async function figuresOf(data: DataOperations, classId: string) {
  // Both ends are days counted from today. Called with 0 to 30 and with -30 to -1, it puts today
  // among the coming sessions and no day in both. Cancelled sessions go out here, so none is
  // reported as lacking a log.
  const sessions = async (from: number, to: number) =>
    (await data.listSessionsRange(addDays(today(), from), addDays(today(), to), [classId])).filter(isHeld);
  const [coming, past, roster, assignments] = await Promise.all([
    sessions(0, 30),
    sessions(-30, -1),
    data.classRosterPage(classId, 'current'),
    data.listAssignmentsPage(classId, null, ASSIGNMENTS_READ),
  ]);
  const published = assignments.rows.filter(({ status }) => status === 'published');
  // Of 50 assignments read with 45 published, only the first 20 are asked about: `asgPub` is 45,
  // `gradeScope` 20 and `gradeMore` true. `toGrade` is therefore a sum over those 20 and needs
  // `scopeOf` beside it.
  const counted = published.slice(0, ASSIGNMENTS_COUNTED).map(({ id }) => id);
  const [{ logs }, work] = await Promise.all([
    data.recordsForSessions(
      classId,
      past.map(({ id }) => id),
    ),
    counted.length > 0 ? data.classWorkStats(classId, counted) : null,
  ]);
  return {
    upcoming: coming.length,
    pastN: past.length,
    noLog: past.filter(({ id }) => !logs.some(({ sessionId }) => sessionId === id)).length,
    active: roster.active,
    asgPub: published.length,
    asgDraft: assignments.rows.length - published.length,
    asgMore: assignments.hasMore,
    toGrade: Object.values(work?.stats ?? {}).reduce((sum, { toGrade = 0 }) => sum + toGrade, 0),
    gradeScope: counted.length,
    gradeMore: published.length > counted.length || assignments.hasMore,
  };
}

type Figures = Awaited<ReturnType<typeof figuresOf>>;

const figures = keyedLoad({ ...tabRead, ask: figuresOf });

export const shows = showsTab('overview');

export const updated = (page: Portal): void => figures(page).want(page.state.cw.classId);

/** More hand-ins may wait in the assignments that were not looked at, also where none waits in these. */
const scopeOf = (known: Figures | null) =>
  known?.gradeMore ? ` (tính trong ${known.gradeScope} bài đã công bố đầu — còn bài khác)` : '';

function toDo(cls: ClassRow | null, known: Figures | null): string[] {
  // Before the figures are known, only `active` gets a value. The others stay undefined and make
  // no line due, which is why `upcoming` is compared with 0 and not merely negated.
  const { active = 0, upcoming, noLog, pastN, asgDraft, toGrade }: Partial<Figures> = known ?? {};
  const capacity = cls?.capacity;
  // Every text is built, also those that don't apply, and the filter below keeps the ones whose
  // first entry is truthy. With a capacity of 30 and 32 learners the second line stays; with no
  // capacity, or 0, there is no limit to exceed.
  const lines: [isDue: unknown, text: string][] = [
    [cls && !mainTeacher(cls), 'Chưa có giáo viên hiện hành — mở tab Giáo viên để phân công.'],
    [capacity && active > capacity, `Sĩ số ${active} vượt sức chứa ${capacity}.`],
    [upcoming === 0, 'Chưa có buổi nào trong 30 ngày tới — mở tab Lịch để xếp lịch.'],
    [noLog, `${noLog}/${pastN} buổi đã qua (30 ngày) chưa có nhật ký nối buổi — tab Điểm danh & nhật ký.`],
    [asgDraft, `${asgDraft} bài tập còn nháp (chưa công bố).`],
    [toGrade, `${toGrade} bài nộp chờ chấm${scopeOf(known)} — tab Bài tập & kết quả.`],
  ];
  return lines.filter(([isDue]) => isDue).map(([, text]) => text);
}

export function bindings(page: Portal) {
  const { classId } = page.state.cw;
  const cls = page.lastKnownClass(classId);
  const read = figures(page);
  // After a failed read the figures count as unknown, even if an answer is at hand.
  const known = read.error ? null : read.answer;
  const teacher = mainTeacher(cls);
  const facts = {
    'Chương trình': dotted(cls?.programId, programs().find(({ id }) => id === cls?.programId)?.name),
    'Giáo viên hiện hành': teacher ? page.teacherName(teacher) : 'Chưa phân công',
    'Cơ sở · phòng': page.placeLong(cls) || 'Chưa có phòng',
    'Sức chứa': cls?.capacity || 'Chưa đặt',
    'Sĩ số đang học': known?.active ?? (read.error ? '—' : 'Đang tải…'),
    'Trạng thái': globalThis.OEClassOps?.statusLabel(cls?.status),
  };
  // This list can also be empty because nothing is known yet, so `isClear` asks for `known` as
  // well.
  const tasks = toDo(cls, known);
  return {
    classOverview: {
      classId,
      read,
      facts: Object.entries(facts).map(([name, value]) => ({ name, value })),
      line:
        known &&
        `${known.upcoming} buổi 30 ngày tới · ${known.asgPub} bài đã công bố · ${known.asgDraft} bài nháp${known.asgMore ? ' (tính trong 50 bài đầu)' : ''}`,
      tasks,
      isClear: known !== null && tasks.length === 0,
      scope: scopeOf(known),
      edit: () => page.openClassForm(classId, 'oe-cw-edit'),
      reload: () => page.cwReload(),
    },
  };
}
