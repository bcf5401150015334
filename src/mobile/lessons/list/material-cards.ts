/*
 * Builds the cards of the lesson list as HTML strings. The rows are first cleared of what an audio
 * set already holds, and each one left becomes a card whose place, file, state and action are
 * worked out from the row's own fields. The class, lesson and search words go into data attributes
 * for the list filter, and the buttons carry a material's id in `data-file`, so no handler is
 * attached here. A lesson with a study guide gets a card of activities instead, and that one also
 * reads the last page left on this device.
 */
import { compareText, text } from '../../../common/text';
import type { StudyGuide, StudyStep } from '../../courses/tables';
import { inlineButton } from '../../editors/inline-button';
import type { Model } from '../../model';
import { badge, hiddenWhen, icon, readableClassLabel } from '../../ui/blocks';
import { type Html, html, type Part } from '../../ui/html';
import type { IconName } from '../../ui/icons';
import { fact } from '../../ui/parts';
import { isPaperPractice, lastPageOf } from '../parts/study-steps';
import type { AudioSet } from '../rules';
import { isArchived, isForLearners, type LessonMaterial, lessonKeyOf, lessonTitle } from '../rules/material';
import { createPageStore, deviceStorage, ownerIdentity } from '../viewer/memory';
import { filterKeyOf, isSelected, rangeText, type Selection } from './selection';

/** The materials that get a card of their own: a set's tracks and transcripts are reached through its player. */
export function outsideSets(rows: readonly LessonMaterial[], sets: readonly AudioSet[]): LessonMaterial[] {
  // A row without a transcript puts undefined into the set, which matches no material that has an
  // id.
  const inSets = new Set(
    sets.flatMap((set) => set.rows.flatMap((row) => [row.id, row.transcriptGuide?.materialId])),
  );
  // A missing or non-numeric session counts as 0 and so comes first in its class: '10', '' and '2'
  // sort as '', '2', '10'.
  const number = ({ sessionNo }: LessonMaterial) => Number(sessionNo) || 0;
  // Filtering makes a new array, so the in-place sort leaves the caller's rows in their order. The
  // session decides only between rows whose classes compare as equal.
  return rows
    .filter(({ id }) => !inSets.has(id))
    .sort((a, b) => compareText(text(a.classId), text(b.classId)) || number(a) - number(b));
}

export function cardHead(name: IconName, words: Part): Html {
  return html`<div class="material-head"><span class="material-icon">${icon(name)}</span><div class="body">${words}</div></div>`;
}

export function materialCard(
  model: Model,
  material: LessonMaterial,
  selection: Selection,
  forStaff: boolean,
): Html {
  const { id, title, description, classId = '' } = material;
  const place = `${readableClassLabel(model, classId)} · ${lessonTitle(lessonKeyOf(material))}`;
  // Only a class that is found and is `sessionOnly` takes the edit button from staff. When no
  // class matches, the lookup gives undefined and the negation makes it true, so material without
  // a class stays editable.
  const mayEdit = forStaff && !model.classes.find((row) => row.id === classId)?.sessionOnly;
  // A card outside the selection is still painted, only hidden, so that a later change of the
  // filter can show it without a new paint.
  return html`<article class="card material-card" data-search="${title} ${classId} ${description}" data-class="${classId}" data-lesson="${filterKeyOf(material)}" ${hiddenWhen(!isSelected(material, selection))}>
    ${cardHead(material.sourceType === 'url' ? 'link' : 'description', html`${badge(place)}<h3 data-no-translate>${title}</h3>`)}
    ${description ? html`<p class="muted" data-no-translate>${description}</p>` : ''}
    ${forStaff ? html`<div class="facts">${fact('folder', filePlace(material))}${standing(material)}</div>` : ''}
    <div class="actions">${opening(material)}${mayEdit ? inlineButton('Sửa & phát hành', 'materialEdit', { id }) : ''}</div>
  </article>`;
}

/**
 * The source type is asked before the path: a 'url' material gets the notice even if it has a
 * path. `filePlace` asks in the same order, which keeps the two texts on a staff card in
 * agreement.
 */
function opening({ id, sourceType, storagePath }: LessonMaterial): Html {
  if (sourceType === 'url') return html`<p class="muted">Cần tải tệp lên Cloud để sử dụng.</p>`;
  if (!storagePath)
    return html`<p class="muted">Thông tin học liệu đã có; cần đính kèm tệp trước khi mở hoặc tải.</p>`;
  return html`<button type="button" class="btn teal full" data-file="${id}">${icon('visibility')}Mở học liệu</button>`;
}

function filePlace({ sourceType, storagePath, cloudStored }: LessonMaterial): string {
  if (sourceType === 'url') return 'Chờ chuyển sang tệp Cloud';
  if (!storagePath) return 'Chưa có tệp đính kèm';
  // Reached only with a path present, so a stored flag without a path still reads as no file
  // attached.
  if (cloudStored) return 'Tệp trên Cloud';
  return globalThis.QuiloSharedDemo ? 'Tệp demo chung' : 'Tệp trên thiết bị';
}

/** For staff: whether it is out, and who gets it. */
export function standing(material: LessonMaterial): Html {
  return fact('verified_user', `${state(material)} · ${audience(material)}`);
}

function state(material: LessonMaterial): string {
  // Archiving outweighs publishing: a material that is both archived and `published` reads as
  // archived. Below, either the flag or the status is enough to count as published.
  if (isArchived(material)) return 'Đã lưu trữ';
  return material.published || material.status === 'published' ? 'Đã phát hành' : 'Bản nháp';
}

function audience(material: LessonMaterial): string {
  // Asked first, so a personal report names its one reader whatever `isForLearners` would answer.
  if (material.visibility === 'personal') return 'Riêng học viên nhận báo cáo';
  return isForLearners(material) ? 'Học viên đã ghi danh' : 'Chỉ giáo viên';
}

/** A reviewed lesson, as the list of its activities. */
export function activityCard(material: LessonMaterial, guide: StudyGuide, lesson: string): Html {
  const { id, title, description, classId } = material;
  const { steps } = guide;
  // Empty parts are dropped before joining, or a missing description would leave a double space.
  // Title 'A' with steps 'Nghe' and 'Viết' gives 'A Nghe Viết'.
  const search = [title, description, ...steps.map(({ label }) => label)].filter(Boolean).join(' ');
  // The number shown is the place in the list, while the button carries the step's own page: a
  // third step that starts on page 7 shows 3 and opens 7.
  const activity = (step: StudyStep, index: number) => html`<li>
    <span class="activity-number" aria-hidden="true">${index + 1}</span>
    <div class="body"><b>${step.label}</b><small>${pagesText(step)}</small></div>
    <button type="button" class="btn line" data-file="${id}" data-study-lesson="${lesson}" data-study-page="${step.page}" aria-label="Mở hoạt động ${index + 1}: ${step.label}">Mở</button>
  </li>`;
  // Unlike `materialCard`, this card has no hidden state of its own. In the fold the material's
  // description wins, and the guide's notice stands in only when that is empty.
  return html`<article class="card material-card learner-activity-card" data-search="${search}" data-class="${classId}" data-lesson="${filterKeyOf(material)}">
    <div class="activity-head"><h3>Hoạt động của buổi</h3>${badge(`${steps.length} hoạt động`)}</div>
    ${wholeLessonButton(id, guide)}
    <ol>${steps.map(activity)}</ol>
    <p class="activity-notice">${guide.noticeTitle || 'Video chưa có tệp đi kèm'}</p>
    <details class="fold quiet-fold">
      <summary>Hướng dẫn &amp; phần còn thiếu</summary>
      <p>${description || guide.notice}</p>${guide.detail ? html`<p>${guide.detail}</p>` : ''}
    </details>
  </article>`;
}

/**
 * An activity always opens at its own first page; this opens the lesson at the page where it was left. It names no
 * page, because the list is not painted again when the reader closes.
 */
function wholeLessonButton(id: string, { expectedSHA, steps }: StudyGuide): Html {
  const left = createPageStore(deviceStorage(), ownerIdentity()).lastPage(expectedSHA);
  // Null means that no page is remembered and needs its own test, since it also differs from any
  // page number. Being left on the first step's page does not count as begun: with a first step on
  // page 3, 3 offers a start and 5 offers to go on.
  const isBegun = left !== null && left !== steps[0]?.page;
  return html`<button type="button" class="btn teal full" data-file="${id}">${isBegun ? 'Học tiếp từ lần trước' : 'Vào bài học'}</button>`;
}

function pagesText(step: StudyStep): string {
  // A step with page 4 and `endPage` 6 reads '4–6'; without an `endPage` both ends are 4 and it
  // reads '4'.
  const pages = rangeText({ from: step.page, to: lastPageOf(step) });
  return isPaperPractice(step) ? `Luyện trên giấy · Trang ${pages}` : `Trang ${pages}`;
}
