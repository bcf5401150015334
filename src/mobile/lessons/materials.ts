import { isStaffRole } from '../../common/centre/staff-role';
import { text } from '../../common/text';
import { emptyModel, type Model } from '../model';
import { loadModel } from '../model/load';
import type { Screen, View, Visit } from '../screens/screen';
import { type Html, trusted } from '../ui/html';
import { materialClicks } from './clicks';
import { lessonDetail } from './list/lesson-detail';
import { lessonLibrary } from './list/library';
import { planReader } from './list/plan';
import { staffList } from './list/staff-list';
import { loadScript } from './load-script';

export const materials: Screen = { title: 'Học liệu', load, paint, clicks: materialClicks };

function isFamily({ user }: Visit): boolean {
  return !isStaffRole(user.role);
}

/** Learners and parents go from lesson to lesson here, so theirs is the smaller model. */
async function load(visit: Visit): Promise<Model> {
  const { runtime, user, params } = visit;
  if (!isFamily(visit)) return loadModel(runtime, user);
  const { classId, sessionNo } = params;
  const readPlan = classId && Number(sessionNo) > 0 ? planReader(user, text(classId), text(sessionNo)) : null;
  const own = await globalThis.QuiloMobileRuntime?.materialModel(runtime, user, readPlan);
  return { ...emptyModel, ...own };
}

async function paint(view: View): Promise<Html> {
  const builder = await courseBuilder(view);
  if (builder) return builder;
  if (!globalThis.QuiloMaterialLessons?.matchesQuery) {
    await loadScript('material-lessons').catch((cause) => {
      throw new Error('Chưa nạp được danh sách buổi học. Chọn Thử lại để tiếp tục.', { cause });
    });
  }
  const classId = text(view.params.classId);
  const lesson = text(view.params.sessionNo).replace(/^0$/, '');
  if (!isFamily(view)) return staffList(view, { classId, lesson });
  // A link to a class that is not the learner's leads to their own lessons.
  const isOwn = !classId || view.model.classes.some(({ id }) => id === classId);
  return isOwn && lesson
    ? lessonDetail(view, { classId, lesson })
    : lessonLibrary(view, isOwn ? classId : '');
}

/** With shared records, staff begin at the courses and go on to a class's materials from there. */
async function courseBuilder(view: View): Promise<Html | undefined> {
  const { user, params } = view;
  if (isFamily(view) || !globalThis.QuiloSharedDemo || params.tab === 'class' || params.classId)
    return undefined;
  if (!globalThis.QuiloCourseBuilder) await loadScript('course-builder');
  const builder = globalThis.QuiloCourseBuilder;
  return builder && trusted(await builder.render(user, params));
}
