/** One lesson, as a learner or a parent opens it. */

import type { View } from '../../screens/screen';
import { btn } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { emptyLine } from '../../ui/parts';
import { lessons, loadScript } from '../load-script';
import { resumeStore } from '../resume-card';
import type { Navigation, PracticeGroup } from '../rules';
import { classNameOf, type LessonMaterial, lessonTitle } from '../rules/material';
import { listeningCard } from './listening-cards';
import { activityCard, cardHead, materialCard, outsideSets } from './material-cards';
import { planSection } from './plan';
import { rangeText, type Selection } from './selection';

/** With more cards than this, a search helps. */
const fewCards = 3;

/**
 * An empty `classId`, or a lesson that is not a positive number, skips the wait for the course
 * media. The cards must be built after that wait, because `cardOf` asks the loaded script for each
 * material's guide.
 */
export async function lessonDetail({ model }: View, selection: Selection): Promise<Html> {
  const { materials, classes } = model;
  const { classId, lesson } = selection;
  const rules = lessons();
  const groups = rules.groups(materials, classes);
  // Saved ahead of the wait below, during which another child may come into view.
  resumeStore()?.save(classId, lesson, groups);
  // Without it the lesson would lack its activities and its transcripts.
  if (classId && Number(lesson) > 0 && !globalThis.QuiloCourseMedia?.materialStudyGuide)
    await loadScript('course-media');

  // Kept whole beside `others`, because the empty line at the end asks whether the lesson has any
  // row. Asking `others` would call a lesson empty when its listening sets account for everything
  // in it.
  const rows = rules.detailRows(materials, classes, classId, lesson);
  const sets = rules.audioSets(materials, classId, lesson);
  const others = outsideSets(rows, sets);
  const practice = rules
    .practiceGroups(materials, classes)
    .find((group) => group.classId === classId && group.lesson === lesson);
  const navigation = rules.lessonNavigation(groups, classId, lesson);
  const ofClass = classes.find(({ id }) => id === classId);
  // Chosen for each material by itself: one with a study guide becomes an activity, and one
  // without stays a plain material. While the course media is absent they are all plain.
  const cardOf = (material: LessonMaterial) => {
    const guide = globalThis.QuiloCourseMedia?.materialStudyGuide(material, lesson);
    return guide ? activityCard(material, guide, lesson) : materialCard(model, material, selection, false);
  };

  // Listening sets and other materials count together towards the search: two sets and one file
  // make three and show none, one more file brings it. The practice card is not counted, but it
  // does keep the empty line away.
  return html`${planSection(model.learnerPlanResult)}
    <div class="material-library compact-library" data-filter-group data-learner-lesson-detail>
      <div class="heading lesson-heading">
        <h2>${lessonTitle(lesson)}${ofClass ? ` · ${classNameOf(ofClass)}` : ''}</h2>
        ${btn('Chọn buổi khác', 'materials', { classId }, 'line')}
      </div>
      ${others.length + sets.length > fewCards ? search : ''}
      ${navigation ? lessonPager(navigation) : ''}
      ${practice ? practiceCard(practice) : ''}
      ${rules.audioDisplayGroups(sets).map((group) => listeningCard(group, selection))}
      ${others.map(cardOf)}
      ${emptyLine('Chưa có học liệu phù hợp được phép xem.', rows.length > 0 || practice !== undefined)}
    </div>`;
}

/**
 * Holds nothing of the lesson, so one value serves every painting. It may stand below
 * `lessonDetail` because that function reads it only when called, after the module has run.
 */
const search = html`<input class="full learner-detail-search" type="search" data-filter aria-label="Tìm học liệu trong buổi" placeholder="Tìm trong buổi này" autocomplete="off">`;

/** Not a `nav`: the shell takes a button inside one for a tab, and drops its parameters. */
function lessonPager({ previous, next, position, count, skipped }: Navigation): Html {
  // At either end of the list the neighbour is missing, and an empty span takes the button's place
  // so that the count stays in the middle position. The label is made before this check: without a
  // previous lesson it reads "← Buổi undefined", but it is dropped along with the button.
  const step = (to: Navigation['next'], label: string) =>
    to ? btn(label, 'materials', { classId: to.classId, sessionNo: to.lesson }, 'line') : html`<span></span>`;
  return html`<div class="lesson-pager" role="navigation" aria-label="Chuyển buổi học">
    ${step(previous, `← Buổi ${previous?.lesson}`)}
    <small>${position} / ${count} buổi có học liệu</small>
    ${step(next, `Buổi ${next?.lesson} →`)}
    ${skipped ? html`<p>Buổi ${rangeText(skipped)} chưa có học liệu đã phát hành.</p>` : ''}
  </div>`;
}

/**
 * The button carries two values that `openMaterialFile` reads together: the material's id and the
 * lesson. Without `data-practice` the same tap would open the file as an ordinary material, with
 * no target and no lesson title.
 */
function practiceCard({ label, note, materialId, classId, lesson, search }: PracticeGroup): Html {
  return html`<article class="card material-card" data-search="${search}" data-class="${classId}" data-lesson="${lesson}">
    ${cardHead('edit_note', html`<h3>${label}</h3>`)}
    <p class="muted">${note}</p>
    <button type="button" class="btn teal full" data-file="${materialId}" data-practice="${lesson}">Mở phần thực hành</button>
  </article>`;
}
