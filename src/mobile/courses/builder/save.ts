/** Saving a plan that a colleague may have saved meanwhile. Whoever comes second keeps their text and chooses. */

import { isUnsure } from '../../../common/outcome';
import { fields } from '../../../common/record';
import type { CoursePlan } from '../../../provider/shared-demo/protocol';
import { wanted } from '../../lessons/parts/attempt';
import { partsOf } from '../../lessons/parts/elements';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { shared } from '../connection';
import type { Builder } from './builder';
import { hasBlankTitle } from './plan';

/**
 * The steps depend on their order. Titles are checked before anything is sent, a plan with a lost
 * answer is settled next, and only then is the current plan read, since settling may have given it
 * a newer revision.
 */
export async function save(builder: Builder): Promise<void> {
  const course = builder.open;
  if (hasBlankTitle(course.plan)) throw new Error('Điền tên buổi và tên hoạt động.');
  await settleLost(builder);
  const sent = course.plan;
  // The error is thrown on even after the dialog of `reconcile` opens; otherwise the code below
  // would settle on a plan that was not stored.
  const stored = await send(builder, sent).catch(async (error: unknown) => {
    if (fields(error).code === 'shared-conflict') await reconcile(builder);
    throw error;
  });
  // The user may have moved on during the wait. Settling then would put this answer over another
  // course or a newer revision.
  if (builder.course !== course || course.plan.revision !== sent.revision) {
    throw new Error('Ngữ cảnh buổi đã thay đổi.');
  }
  builder.settle(stored);
  builder.status('Đã lưu cấu trúc trên Cloud.');
}

/**
 * The course is taken before the wait, so the answer lands in the one that sent it, even if
 * another is open by then.
 */
async function send(builder: Builder, plan: CoursePlan): Promise<CoursePlan> {
  const course = builder.open;
  try {
    const stored = await wanted(builder, shared().coursePlanRequest('/course-plan-save', plan));
    // A new array with one plan per session: the old entry of this session goes, the stored one
    // comes last.
    course.plans = [...course.plans.filter(({ sessionNo }) => sessionNo !== stored.sessionNo), stored];
    course.lost = undefined;
    return stored;
  } catch (error) {
    // Only an unsure outcome leaves the plan to be sent again; a definite refusal clears it.
    course.lost = isUnsure(error) ? plan : undefined;
    throw error;
  }
}

/**
 * Sent again as it was, a plan tells what became of it. What stands on the screen is then an edit of the stored one: a
 * colleague may have saved theirs over it.
 */
async function settleLost(builder: Builder): Promise<void> {
  const course = builder.open;
  const { lost } = course;
  if (!lost) return;
  try {
    const saved = await send(builder, lost);
    Object.assign(course, { saved, plan: { ...course.plan, revision: saved.revision } });
  } catch (error) {
    // A definite refusal ends the matter, and `save` goes on with the plan on the screen. Still
    // unsure, or with the builder gone, it stops here.
    if (course.lost || !builder.still()) throw error;
  }
}

/**
 * Without a stored plan for this session there is nothing to compare, and the caller's error
 * stands alone.
 */
async function reconcile(builder: Builder): Promise<void> {
  const course = builder.open;
  const plans = await builder.storedPlans(course.pid);
  const stored = plans.find(({ sessionNo }) => sessionNo === course.plan.sessionNo);
  if (!stored) return;
  const modal = builder.modal(
    'Buổi đã có bản mới',
    html`<p>Phần bạn đang nhập vẫn được giữ. Chọn bản muốn tiếp tục trước khi lưu.</p>
      <div class="cb-pair">${version('Bạn đang soạn', course.plan)}${version('Bản đã lưu trên Cloud', stored)}</div>
      <div class="actions">
        <button type="button" class="btn line" data-part="take">Mở bản đã lưu</button>
        <button type="button" class="btn" data-part="keep">Giữ phần đang soạn</button>
      </div>`,
  );
  const parts = partsOf(modal.dialog);
  parts.button('take').addEventListener('click', () => {
    course.plans = plans;
    builder.settle(stored);
    modal.close();
    builder.status('');
  });
  // The typed text stays but takes the stored revision: a draft at 4 against a stored 5 becomes 5,
  // so the next save builds on the colleague's plan.
  parts.button('keep').addEventListener('click', () => {
    Object.assign(course, { plans, saved: stored });
    builder.edit({ revision: stored.revision });
    modal.close();
    builder.status('Phần đang soạn được giữ. Kiểm tra rồi bấm Lưu cấu trúc để thay bản đã lưu.');
  });
}

function version(heading: string, { title, activities, objective }: CoursePlan): Html {
  return html`<div class="cb-version">
    <h3>${heading}</h3>
    <b>${own(title)} · ${activities.length} hoạt động</b>
    <p data-no-translate>${objective}</p>
  </div>`;
}
