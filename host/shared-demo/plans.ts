/** Building a course session by session, and what a class sees of it. */
import { fields, type Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import { sessionsOfProgram } from '../../src/provider/local/materials/program';
import {
  type Activity,
  activityTypes,
  audiences,
  type CoursePlan,
  type CourseSessionName,
} from '../../src/provider/shared-demo/protocol';
import { malformed, Refusal } from '../backend/refusal';
import type { Turn } from './centre';
import { assetNamed, assetsOf, courseNamed, courseToChange, receivingClass } from './courses';
import {
  boundedText,
  type Endpoint,
  filledText,
  forbidden,
  idList,
  oneOf,
  sessionNumber,
  wholeNumber,
} from './input';
import { learnerInView, planNews, withNews } from './news';

const isOf = (name: CourseSessionName) => (plan: CourseSessionName) =>
  plan.programId === name.programId && plan.sessionNo === name.sessionNo;
const bySession = (a: CoursePlan, b: CoursePlan) => a.sessionNo - b.sessionNo;

const newerPlan = () => new Refusal('aborted', 'Buổi này vừa được người khác lưu. Chọn bản muốn tiếp tục.');

/** The course becomes a programme of the centre, so that a class can take it. Sent twice, it is still one course. */
export const createCourse: Endpoint = ({ core }, input) => {
  if (!core.rights.identityAdmin()) throw forbidden('Chỉ quản trị tạo khóa học.');
  const programId = text(input.programId);
  if (!/^C-[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i.test(programId))
    throw malformed('Mã khóa học không hợp lệ.');
  const name = filledText(input.name, 120, 'Nhập tên khóa học, tối đa 120 ký tự.');
  const sessions = wholeNumber(input.sessions, 1, 300, 'Số buổi dự kiến từ 1 đến 300.');
  core.write('programs', programId, { id: programId, name, sessions });
  return { programId, name };
};

export const coursePlans: Endpoint = (turn, query) => {
  const { programId } = courseNamed(turn, query.programId);
  return { lessons: turn.own.plans.filter((plan) => plan.programId === programId).sort(bySession) };
};

const untitled = 'Điền tên buổi và tên hoạt động.';
const tooLong = 'Nội dung buổi học quá dài.';

function activityOf(given: Unread): Activity {
  const unfit = 'Hoạt động không hợp lệ.';
  return {
    id: filledText(given.id, 80, unfit),
    title: filledText(given.title, 180, untitled),
    type: oneOf(given.type, activityTypes, unfit),
    instruction: boundedText(given.instruction, 3000, tooLong),
    audience: oneOf(given.audience, audiences, unfit),
    assetIds: idList(given.assetIds, 32, 'Mỗi hoạt động tối đa 32 tệp.'),
  };
}

export const savePlan: Endpoint = (turn, input) => {
  const { core, own } = turn;
  const course = courseToChange(turn, input.programId);
  const name = { programId: course.programId, sessionNo: sessionNumber(input.sessionNo) };
  const stored = own.plans.find(isOf(name));
  const revision = stored?.revision ?? 0;
  if (input.revision !== revision) throw newerPlan();
  if (!Array.isArray(input.activities) || input.activities.length > 32) {
    throw malformed('Mỗi buổi tối đa 32 hoạt động.');
  }
  const plan: CoursePlan = {
    ...name,
    revision: revision + 1,
    title: filledText(input.title, 180, untitled),
    objective: boundedText(input.objective, 2000, tooLong),
    guidance: boundedText(input.guidance, 3000, tooLong),
    activities: input.activities.map((activity) => activityOf(fields(activity))),
  };
  const assets = assetsOf(turn, course);
  for (const id of plan.activities.flatMap(({ assetIds }) => assetIds))
    assetNamed(assets, id, plan.sessionNo);

  // Else no class could be given the files of the added session.
  if (course.custom && plan.sessionNo > sessionsOfProgram(core, course.programId)) {
    core.write('programs', course.programId, { sessions: plan.sessionNo });
  }
  own.plans = [...own.plans.filter((row) => row !== stored), plan];
  return plan;
};

export const publishPlan: Endpoint = (turn, input) => {
  const { own, user } = turn;
  const course = courseNamed(turn, input.programId);
  const classId = receivingClass(turn, course, input.classId);
  const plan = own.plans.find(
    isOf({ programId: course.programId, sessionNo: sessionNumber(input.sessionNo) }),
  );
  if (!plan) throw malformed('Lưu buổi học trước.');
  if (plan.revision !== input.revision) {
    throw new Refusal('aborted', 'Buổi này vừa được người khác lưu. Mở lại khóa học trước khi phát.');
  }
  const { sessionNo, revision } = plan;
  const former = own.classPlans.find((row) => row.classId === classId && isOf(plan)(row));
  if (former?.revision !== revision) {
    const given = { ...plan, classId };
    own.classPlans = [...own.classPlans.filter((row) => row !== former), given];
    own.news = withNews(own.news, [planNews(given, user.uid)]);
  }
  return { classId, sessionNo, revision };
};

/** Of somebody else's class there is simply nothing to show: a substitute's list of materials asks too. */
function plansOfClass({ core, own }: Turn, classId: string): CoursePlan[] {
  const { rights } = core;
  const isStaff = rights.identityStaff();
  if (!(isStaff ? rights.canClass(classId) : rights.classIdsFor(learnerInView(core)).includes(classId)))
    return [];
  const programId = core.store.get('classes', classId)?.programId;
  return own.classPlans
    .filter((plan) => plan.classId === classId && plan.programId === programId)
    .map((plan) => ({
      ...plan,
      activities: plan.activities.filter((row) => isStaff || row.audience === 'learner'),
    }))
    .sort(bySession);
}

export const classLessonPlan: Endpoint = (turn, query) => {
  const classId = text(query.classId);
  const plans = plansOfClass(turn, classId);
  if (query.sessionNo === '0') {
    return {
      lessons: plans.map(({ sessionNo, title, activities }) => ({
        sessionNo,
        title,
        activityCount: activities.length,
      })),
    };
  }
  const plan = plans.find(({ sessionNo }) => String(sessionNo) === query.sessionNo);
  if (!plan) return { plan: null };
  const materials = turn.core
    .scope('materials', { classId })
    .filter((row) => Number(row.sessionNo) === plan.sessionNo && !row.archived);
  const activities = plan.activities.map(({ title, instruction, assetIds }) => ({
    title,
    instruction,
    materialIds: assetIds.flatMap((id) =>
      materials.filter((row) => row.sourceId === id).map((row) => row.id),
    ),
  }));
  return { plan: { title: plan.title, objective: plan.objective, guidance: plan.guidance, activities } };
};
