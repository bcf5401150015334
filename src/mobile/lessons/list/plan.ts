/** The course plan that staff have built for a class. Only shared records have one. */

import { fields, list } from '../../../common/record';
import { text } from '../../../common/text';
import type { SignedUser } from '../../../provider/contract';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import type { LessonGroup } from '../rules';
import { classNameOf, type LessonClass, lessonTitle } from '../rules/material';

/** Lesson "0" asks for the list of the class's planned lessons. */
export function planReader(
  user: SignedUser,
  classId: string,
  sessionNo: string,
): (() => Promise<unknown>) | null {
  const shared = globalThis.QuiloSharedDemo;
  // Null tells the caller that there is nothing to ask, so it must be tested before the call. No
  // request goes out until the returned function is called.
  if (!shared?.coursePlanRequest) return null;
  // URLSearchParams encodes the values, so an id with a space or an '&' cannot break the query.
  const query = new URLSearchParams({
    classId,
    sessionNo,
    selectedStudentUid: text(user.selectedStudentUid),
  });
  return async () => shared.coursePlanRequest(`/class-lesson-plan?${query}`);
}

/** A planned lesson gives its title to the lesson's materials, and stands in the list even without any. */
export async function withPlannedLessons(
  groups: readonly LessonGroup[],
  classes: readonly LessonClass[],
  user: SignedUser,
): Promise<LessonGroup[]> {
  // The requests run side by side, yet the answers keep the order of the classes, which the index
  // below relies on. A class without a reader leaves undefined in its place. One failed request
  // rejects the whole call.
  const answers = await Promise.all(classes.map(({ id }) => planReader(user, id, '0')?.()));
  // A copy, because groups are replaced and appended below while the caller's array must stay as
  // it is.
  const all = [...groups];
  for (const [index, ofClass] of classes.entries()) {
    for (const planned of list(fields(answers[index]).lessons).map(fields)) {
      const [lesson, title] = [text(planned.sessionNo), text(planned.title)];
      // The lesson is compared as text, and the search covers groups added earlier in this loop. A
      // lesson planned twice for a class therefore lands on one group, where the later title wins
      // and both can be searched.
      const place = all.findIndex((group) => group.classId === ofClass.id && group.lesson === lesson);
      const group = all[place] ?? plannedOnly(ofClass, lesson, Number(planned.activityCount) || 0);
      // Without a match `place` is -1, so `all[-1]` gave undefined and the new group goes to the
      // end: with three groups it is written at index 3. A match is replaced in its own position
      // by a changed copy.
      all[place < 0 ? all.length : place] = {
        ...group,
        contentLabel: title,
        search: `${group.search} ${title}`,
      };
    }
  }
  return all;
}

/**
 * The counts are 0 because no material stands behind the group, and the summary gives the plan's
 * number of activities instead. `contentLabel` stays empty here, as the caller fills it and adds
 * the planned title to `search`.
 */
function plannedOnly(ofClass: LessonClass, lesson: string, activities: number): LessonGroup {
  const [className, title] = [classNameOf(ofClass), lessonTitle(lesson)];
  return {
    classId: ofClass.id,
    className,
    lesson,
    title,
    count: 0,
    readyCount: 0,
    audioCount: 0,
    contentLabel: '',
    materialSummary: `${activities} hoạt động`,
    search: `${className} ${title}`,
  };
}

export function planSection(answer: unknown): Html | '' {
  const { plan } = fields(answer);
  // An answer without a plan paints nothing, not even an empty card.
  if (!plan) return '';
  const { title, objective, guidance, activities } = fields(plan);
  return html`<section class="card cb-learner-plan">
    <h2>${own(title)}</h2>
    ${objective ? html`<p>${own(objective)}</p>` : ''}
    ${guidance ? html`<p class="cb-preview-guidance">${own(guidance)}</p>` : ''}
    <ol>${list(activities).map(activity)}</ol>
  </section>`;
}

function activity(planned: unknown): Html {
  const { title, instruction, materialIds } = fields(planned);
  // The plan names its materials by id alone, so the buttons share one wording and differ in
  // `data-file`, the attribute that the material cards use too.
  const buttons = list(materialIds).map(
    (id) =>
      html`<button type="button" class="btn line cb-btn cb-outline" data-file="${text(id)}">Mở học liệu</button>`,
  );
  return html`<li><b>${own(title)}</b>${instruction ? html`<p>${own(instruction)}</p>` : ''}${buttons}</li>`;
}
