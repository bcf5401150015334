/** The lessons of a learner's classes, to choose one from. */

import { compareText } from '../../../common/text';
import type { View } from '../../screens/screen';
import { btn, hiddenWhen } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { emptyLine, searchField } from '../../ui/parts';
import { lessons } from '../load-script';
import { resumeStore, resumeStrip } from '../resume-card';
import type { Availability, LessonGroup } from '../rules';
import { lessonOrder } from '../rules/material';
import { withPlannedLessons } from './plan';
import { classChoice, rangeText } from './selection';

/**
 * An empty `classId` stands for all classes. The lessons of the other classes are not left out
 * when one is chosen: they are painted hidden, and only the count and the bookmark strip go by the
 * choice.
 */
export async function lessonLibrary({ user, model }: View, classId: string): Promise<Html> {
  const isChosen = (id: string) => !classId || id === classId;
  const published = lessons().groups(model.materials, model.classes);
  // Read before the wait: by its end another child may be in view, whose bookmark these lessons would wipe.
  const last = resumeStore()?.get(published);
  // Plans are asked for the chosen classes alone, while `published` still covers every class.
  const chosenClasses = model.classes.filter(({ id }) => isChosen(id));
  // Sorted only after the planned lessons have joined, so they fall between the published ones.
  // The class comes first and the lesson number decides within it, which keeps lesson 2 of one
  // class from standing among those of another.
  const groups = (await withPlannedLessons(published, chosenClasses, user)).sort(
    (a, b) => compareText(a.classId, b.classId) || lessonOrder(a.lesson) - lessonOrder(b.lesson),
  );
  // Counts what is visible, not what is in the table. With seven lessons in one class and five in
  // the chosen one, the badge says 5 over twelve rows, seven of them hidden.
  const shown = groups.filter((group) => isChosen(group.classId)).length;
  // Without a bookmark the first comparison already fails, so `last.lesson` is never read from
  // undefined.
  const isLast = (group: LessonGroup) => group.classId === last?.classId && group.lesson === last.lesson;

  // The bookmark may belong to a class other than the chosen one; its strip is then left out.
  return html`${last && isChosen(last.classId) ? resumeStrip(last) : ''}
    <div class="material-library compact-library learner-lesson-library" data-filter-group>
      <div class="heading list-heading"><h2>Chọn buổi học</h2><span class="badge" data-filter-count>${shown} kết quả</span></div>
      <p class="muted library-note">Mở một buổi để xem các tài liệu đã phát hành. Tài liệu chung của lớp luôn đi cùng buổi đó.</p>
      <div class="card filters library-filters">
        ${searchField('Tìm buổi hoặc nội dung học', 'Tìm buổi, tên tài liệu hoặc nội dung')}
        ${classChoice(model, classId)}
      </div>
      ${lessons().lessonAvailability(groups, model.classes, classId).map(availability)}
      <table class="lesson-table" aria-label="Học liệu theo buổi">
        <thead><tr>
          <th scope="col">Buổi</th><th scope="col">Nội dung</th><th scope="col"><span class="unseen">Mở học liệu</span></th>
        </tr></thead>
        <tbody>${groups.map((group) => lessonRow(group, isChosen(group.classId), isLast(group)))}</tbody>
      </table>
      ${emptyLine('Chưa có học liệu đã phát hành phù hợp.', shown > 0)}
    </div>`;
}

function availability({ classId, className, available, total, ranges }: Availability): Html {
  // No ranges give an empty string, and that alone selects the sentence saying that every lesson
  // has its materials.
  const missing = ranges.map(rangeText).join(', ');
  const body = missing
    ? `Chưa có học liệu đã phát hành cho buổi ${missing}. Giáo viên sẽ bổ sung khi có tài liệu.`
    : 'Học liệu đã phát hành cho đủ các buổi.';
  return html`<details class="fold quiet-fold lesson-availability" data-class-fact="${classId}">
    <summary>Kindergarten A · ${className}: ${available} / ${total} buổi có học liệu</summary><p>${body}</p>
  </details>`;
}

/** The titles in a lesson's label are their authors' words; only what stands in for them, or counts the rest, is ours. */
function topics(label: string): Html {
  // "Unit 2 · +3 nội dung khác" splits into the author's "Unit 2" and our " · +3 nội dung khác".
  // The two fixed phrases count as ours only when they are the whole label, so a title that merely
  // begins with "Luyện nghe" stays its author's. With no match `ours` is empty and the full label
  // is kept. Cutting by length works because both alternatives end at the end of the label.
  const [ours = ''] = /^(Luyện nghe|Tài liệu buổi học)$| · \+\d+ nội dung khác$/.exec(label) ?? [];
  return html`${own(label.slice(0, label.length - ours.length))}${ours}`;
}

function lessonRow(group: LessonGroup, isShown: boolean, isLast: boolean): Html {
  const { classId, lesson, count, readyCount } = group;
  // Facts that do not hold are false and get filtered out before joining. Without a summary, four
  // materials of which three are ready give "4 tài liệu · 1 chưa có tệp".
  const facts = [
    group.materialSummary || `${count} tài liệu`,
    count > readyCount && `${count - readyCount} chưa có tệp`,
    isLast && 'Vừa xem',
  ];
  // The class and the lesson stand on the row as well as in its button, and the row is hidden
  // rather than omitted when its class is not chosen. The fallback for a missing content label is
  // one of the phrases that `topics` knows as ours.
  return html`<tr class="${isLast ? 'last-lesson' : ''}" data-search="${group.search}" data-class="${classId}" data-lesson="${lesson}" ${hiddenWhen(!isShown)}>
    <th scope="row"><b>${group.title}</b><small>${own(group.className)}</small></th>
    <td><span>${topics(group.contentLabel || 'Tài liệu buổi học')}</span><small>${facts.filter(Boolean).join(' · ')}</small></td>
    <td>${btn(isLast ? 'Tiếp tục' : 'Mở', 'materials', { classId, sessionNo: lesson }, isLast ? 'teal' : 'line')}</td>
  </tr>`;
}
