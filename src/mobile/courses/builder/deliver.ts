/** What a class gets of a plan. The files become drafts, and the plan is published, in either order. */

import { isMaterialKind, isStaffKind, materialKinds } from '../../../common/centre/material-kinds';
import { text } from '../../../common/text';
import type { Activity, CoursePlan } from '../../../provider/shared-demo/protocol';
import type { Params } from '../../../runtime/phone';
import type { ScreenName } from '../../../runtime/phone-screens';
import { wanted } from '../../lessons/parts/attempt';
import { elementIn } from '../../lessons/parts/elements';
import { type Html, html } from '../../ui/html';
import { classOptions, receivingClasses } from '../catalogue';
import { isAdmin, runtime, shared } from '../connection';
import { answerTo, type Buttons, type Modal, writeStatus } from '../modal';
import type { Builder } from './builder';
import { statusLine, statusOf, tryStep } from './form-dialog';
import { attachedFiles, draftKind, typeLabels } from './plan';
import { planHeading } from './view';

export function preview(builder: Builder): void {
  const { plan } = builder.open;
  const activities = plan.activities.filter(({ audience }) => audience === 'learner');
  builder.modal(
    `Buổi ${plan.sessionNo} · ${plan.title}`,
    html`<div class="cb-learner-plan cb-preview" tabindex="0">
      ${plan.objective ? html`<p data-no-translate>${plan.objective}</p>` : ''}
      ${plan.guidance ? html`<p class="cb-preview-guidance" data-no-translate>${plan.guidance}</p>` : ''}
      ${activities.length > 0 ? html`<ol>${activities.map(previewed)}</ol>` : html`<p class="empty">Chưa có hoạt động dành người học.</p>`}
    </div>`,
    planHeading(plan),
  );
}

function previewed({ title, type, instruction, assetIds }: Activity): Html {
  return html`<li>
    <b data-no-translate>${title}</b> <span class="badge teal">${typeLabels[type]}</span>
    <p data-no-translate>${instruction}</p>
    ${assetIds.length > 0 ? html`<p class="cb-footnote">${assetIds.length} tệp kèm theo; mở được sau khi phát cho lớp.</p>` : ''}
  </li>`;
}

export async function deliver(builder: Builder): Promise<void> {
  builder.refuseUnsaved('Lưu cấu trúc trước khi chuẩn bị cho lớp.');
  const { programId, sessionNo, revision } = builder.open.plan;
  if (revision === 0) throw new Error('Lưu buổi học trước.');
  const classes = await wanted(builder, receivingClasses(programId));
  const noClass = html`<p class="empty">Chưa có lớp dùng khóa học này.</p>
    <button type="button" class="btn line" data-deliver-new-class>Tạo lớp cho khóa này</button>`;
  const modal = builder.modal(
    'Chuẩn bị cho lớp',
    html`${classes.length === 0 && isAdmin() ? noClass : ''}
      <p>Tạo học liệu nháp từ tệp Cloud. Sau khi kiểm tra và phát tệp, phát lộ trình để người học thấy đúng thứ tự.</p>
      <label>Lớp nhận<select data-builder-class>${classOptions(classes)}</select></label>
      ${statusLine('deliver')}
      <button type="button" class="btn quiet" data-deliver-open hidden>Mở học liệu của lớp</button>
      <div class="actions">
        <button type="button" class="btn line" data-deliver-draft>Chuẩn bị tệp nháp</button>
        <button type="button" class="btn" data-deliver-publish>Phát lộ trình</button>
      </div>`,
  );
  const choice = elementIn(modal.dialog, 'select', HTMLSelectElement);
  const openClass = elementIn(modal.dialog, '[data-deliver-open]', HTMLElement);
  const offerClass = (classId: string) => {
    openClass.dataset.deliverOpen = classId;
    openClass.hidden = false;
  };
  const forClass = (step: (classId: string) => Promise<string>) =>
    tryStep(modal, async () => {
      if (!classes.some(({ id }) => id === choice.value)) throw new Error('Chọn lớp nhận học liệu.');
      writeStatus(statusOf(modal), await step(choice.value));
    });
  const buttons: Buttons<Modal> = {
    'data-deliver-new-class': () => leaveFor(modal, 'classEdit', { programId }),
    'data-deliver-open': (_, classId) => leaveFor(modal, 'materials', { tab: 'class', classId, sessionNo }),
    'data-deliver-publish': () =>
      forClass(async (classId) => {
        await shared().coursePlanRequest('/course-plan-publish', { programId, sessionNo, revision, classId });
        const strays = await strayFiles(builder, classId).catch(() => []);
        if (strays.length > 0) offerClass(classId);
        return [
          `Đã phát lộ trình cho lớp ${classId}.`,
          ...strays.map((name) => `Lớp vẫn thấy tệp “${name}”.`),
        ].join(' ');
      }),
    'data-deliver-draft': () =>
      forClass(async (classId) => {
        if (attachedFiles(builder.open.plan).size === 0) {
          return 'Không có tệp cần chuẩn bị. Có thể phát lộ trình nội dung tự soạn.';
        }
        const kept = await draftFiles(builder, classId);
        offerClass(classId);
        return ['Đã chuẩn bị tệp nháp. Mở Học liệu của lớp để kiểm tra và phát hành.', ...kept].join(' ');
      }),
  };
  modal.dialog.addEventListener('click', (event) => answerTo(event, buttons)?.(modal));
}

function leaveFor(modal: Modal, screen: ScreenName, params: Params): void {
  modal.close();
  runtime().go(screen, params);
}

/** One after another, since the records take one write at a time. Answers which of them the class keeps for others. */
async function draftFiles(builder: Builder, classId: string): Promise<readonly string[]> {
  const { plan, items } = builder.open;
  const { programId, sessionNo } = plan;
  const kept: string[] = [];
  for (const [assetId, activity] of attachedFiles(plan)) {
    const item = items.find(({ id }) => id === assetId);
    if (!item) throw new Error('Nguồn không còn thuộc buổi này.');
    const words = { title: activity.title, description: activity.instruction };
    const kind = draftKind(activity, item.name);
    const draft = { programId, sessionNo, classId, assetId, kind, ...words };
    const held = await wanted(builder, shared().draftCourseMaterial(draft));
    // Prepared while the activity was the teachers' own: it has reached nobody, and is the learners' by now.
    if (held.kind === 'lessonPlan' && held.status === 'draft' && !isStaffKind(kind)) {
      await wanted(
        builder,
        runtime().write('saveMaterial', { id: held.id, programId, title: held.title, kind }),
      );
      continue;
    }
    // What the class has already stays as it is: it may be somebody's homework, or an answer key on purpose.
    const isForOthers = isStaffKind(held.kind) ? !isStaffKind(kind) : isForStaff(plan, assetId);
    if (isForOthers && isMaterialKind(held.kind))
      kept.push(`Tệp “${item.name}” trong lớp vẫn là “${materialKinds[held.kind].label}”.`);
  }
  return kept;
}

/** A file of the teachers' own activity may be the workbook of a learners' one. */
function isForStaff({ activities }: CoursePlan, assetId: string): boolean {
  return activities.every(({ audience, assetIds }) => audience === 'teacher' || !assetIds.includes(assetId));
}

/** What the class still sees though the plan keeps it for teachers, or has another file under the same name by now. */
async function strayFiles({ open: { plan } }: Builder, classId: string): Promise<readonly string[]> {
  const files = attachedFiles(plan);
  const titles = [...files.values()].map(({ title }) => title);
  const materials = await runtime().read('listMaterials', {});
  return materials
    .filter((row) => row.classId === classId && Number(row.sessionNo) === plan.sessionNo && row.cloudStored)
    .filter(({ status, kind }) => status === 'published' && !isStaffKind(kind))
    .filter(({ sourceId, title }) =>
      files.has(text(sourceId)) ? isForStaff(plan, text(sourceId)) : titles.includes(text(title)),
    )
    .map(({ fileName }) => text(fileName));
}
