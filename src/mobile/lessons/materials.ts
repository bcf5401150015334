import { text } from '../../common/text';
import type { SignedUser } from '../../provider/contract';
import type { Params } from '../../runtime/phone';
import { emptyModel, type Model } from '../model';
import { loadModel } from '../model/load';
import type { Screen, Visit } from '../screens/screen';
import { unavailable } from '../screens/unknown';
import { materialClicks } from './clicks';

export const materials: Screen = { title: 'Học liệu', load, paint: unavailable, clicks: materialClicks };

/** Learners and parents go from lesson to lesson here, so theirs is the smaller model. */
async function load({ runtime, user, params }: Visit): Promise<Model> {
  if (user.role !== 'hv' && user.role !== 'ph') return loadModel(runtime, user);
  const own = await globalThis.QuiloMobileRuntime?.materialModel(runtime, user, planReader(user, params));
  return { ...emptyModel, ...own };
}

function planReader(user: SignedUser, { classId, sessionNo }: Params): (() => Promise<unknown>) | null {
  const shared = globalThis.QuiloSharedDemo;
  if (!classId || !(Number(sessionNo) > 0) || !shared?.coursePlanRequest) return null;
  const query = new URLSearchParams({
    classId: text(classId),
    sessionNo: text(sessionNo),
    selectedStudentUid: text(user.selectedStudentUid),
  });
  return async () => shared.coursePlanRequest?.(`/class-lesson-plan?${query}`);
}
