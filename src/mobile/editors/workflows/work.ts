/** An assignment and what was handed in for it, as the learner and the teacher both see them. */

import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { ListedAssignment, Row } from '../../../provider/contract';
import type { Grade, Submission } from '../../../records';
import type { PhoneRuntime } from '../../../runtime/phone';
import type { ShellServices } from '../../companions';
import { dueLabel, dueMs, isOverdue } from '../../model/due';
import { badge, icon } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { naming, own } from '../../ui/own';
import { eyebrow, fact } from '../../ui/parts';
import type { Visit } from '../editor';
import { heading, ownParagraph } from '../parts/blocks';

export type Work = Row<Submission>;

export function scaleOf({ maxScore }: ListedAssignment): number {
  return Number(maxScore) || 10;
}

export function assignmentBrief(assignment: ListedAssignment, versions: readonly Work[]): Html {
  const due = dueMs(assignment);
  return html`<section class="card brief">
    <div class="card-head">${eyebrow('assignment', `BÀI TẬP · ${text(assignment.classId)}`)}
      ${isOverdue(due, versions) ? badge('Quá hạn', 'amber') : badge('Yêu cầu bài tập')}</div>
    <h2>${own(assignment.title)}</h2>
    ${ownParagraph(assignment.instructions, 'Chưa có yêu cầu chi tiết.')}
    <div class="facts">
      ${fact('timer', due === null ? 'Chưa đặt hạn nộp' : dueLabel(due))}
      ${fact('grade', `Thang điểm ${scaleOf(assignment)}`)}
    </div>
  </section>`;
}

/** A grade belongs to the version that it was given for. */
export function gradeOf(work: Work, grades: readonly Row<Grade>[]): Row<Grade> | undefined {
  return grades.find(
    ({ assignmentId, studentUid, version }) =>
      assignmentId === work.assignmentId &&
      studentUid === work.studentUid &&
      Number(version) === Number(work.version),
  );
}

/** The versions before the current one, newest first, each number once. */
export async function earlierVersions(read: Visit['read'], current: Work): Promise<readonly Work[]> {
  const answer = await read('listSubmissionVersions', current, { all: true });
  const byNumber = new Map<number, Work>();
  for (const row of Array.isArray(answer) ? answer : answer.rows) {
    if (row && !byNumber.has(Number(row.version))) byNumber.set(Number(row.version), row);
  }
  byNumber.delete(Number(current.version));
  return [...byNumber].sort(([a], [b]) => b - a).map(([, row]) => row);
}

export function versionHistory(current: Work, earlier: readonly Work[]): Html {
  return html`<section class="card">
    ${heading('Lịch sử bài nộp', badge(`${earlier.length + 1} lần nộp`))}
    ${versionEntry(current, badge('Mới nhất', 'teal'))}${earlier.map((work) => versionEntry(work))}
  </section>`;
}

export function versionEntry(work: Work, mark?: Html): Html {
  return html`<article class="version">
    <div class="editor-heading"><h3>Phiên bản ${work.version}</h3>${mark}</div>${handedIn(work)}
  </article>`;
}

export function handedIn(work: Work): Html {
  return html`${ownParagraph(work.text, 'Bài nộp bằng tệp đính kèm.')}
    ${work.fileName ? fileButton(work) : html`<small class="muted">Bài dạng văn bản · không có tệp đính kèm</small>`}`;
}

/** The offline provider finds the file by the first four; the cloud needs to be told where it lies. */
const fileKeys = [
  'id',
  'assignmentId',
  'studentUid',
  'version',
  'storagePath',
  'fileName',
  'fileSize',
  'contentType',
];

function fileButton(work: Work): Html {
  return html`<button type="button" class="btn line full work-file" data-sub-file="${JSON.stringify(work, fileKeys)}"
    aria-label="Mở tệp ${work.fileName} phiên bản ${work.version}" ${naming(work.fileName)}>${icon('description')}${own(work.fileName)}</button>`;
}

export function listenToWorkFiles(app: HTMLElement, { read }: PhoneRuntime, shell: ShellServices): void {
  app.addEventListener('click', async ({ target }) => {
    const named =
      target instanceof Element && target.closest<HTMLElement>('[data-sub-file]')?.dataset.subFile;
    if (!named) return;
    try {
      const file = await read('openSubmissionFile', fields(JSON.parse(named)));
      if (!shell.openFile(file)) shell.notify('Không có đường dẫn tệp.');
    } catch (error) {
      shell.notify(messageOf(error));
    }
  });
}
