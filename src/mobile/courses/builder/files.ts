/** The two ways in which an activity gets a file: from the course's store, or from the device. */

import type { LibraryItem } from '../../../provider/shared-demo/protocol';
import { listenToFilePickers } from '../../editors/engine/file-labels';
import { fileField } from '../../editors/parts/form';
import { wanted } from '../../lessons/parts/attempt';
import { elementIn } from '../../lessons/parts/elements';
import { flag } from '../../ui/blocks';
import { html } from '../../ui/html';
import { media, shared } from '../connection';
import { writeStatus } from '../modal';
import type { Builder } from './builder';
import { onSubmit, statusLine, statusOf } from './form-dialog';
import { contains, looksInternal, most, uploadLooksInternal } from './plan';

const accepted = '.pdf,.pptx,.ppt,.docx,.doc,.xlsx,.xls,.png,.jpg,.jpeg,.webp,.gif,.txt,.csv,.mp3,.mp4';

export function attach(builder: Builder, activityId: string): void {
  const { items } = builder.open;
  const held = builder.activity(activityId)?.assetIds ?? [];
  const rows = items.map(
    ({ id, name }) => html`<label class="course-check" data-name="${name}">
      <input type="checkbox" name="asset" value="${id}" ${flag('checked', held.includes(id))}>
      <span class="body"><b>${media().documentLabel(name, id).title}</b> <small data-no-translate>${name}</small></span>
    </label>`,
  );
  const none = html`<p class="empty">Chưa có tệp Cloud phù hợp buổi này. Bạn vẫn có thể soạn hướng dẫn.</p>`;
  const modal = builder.modal(
    'Chọn học liệu của buổi',
    html`<p class="muted">Tệp đã ở Cloud. Không nhập liên kết bên ngoài.</p>
      <input type="search" aria-label="Tìm tệp Cloud" placeholder="Tìm tên tệp" autocomplete="off">
      <form>
        <div class="cb-files">${rows.length > 0 ? rows : none}</div>
        ${statusLine('attach')}
        <button class="btn full">Gắn tệp đã chọn</button>
      </form>`,
  );
  const search = elementIn(modal.dialog, '[type=search]', HTMLInputElement);
  search.addEventListener('input', () => {
    for (const row of modal.dialog.querySelectorAll<HTMLElement>('[data-name]')) {
      row.hidden = !contains(row.dataset.name ?? '', search.value);
    }
  });
  onSubmit(modal, async (data) => {
    const chosen = items.filter(({ id }) => data.getAll('asset').includes(id));
    if (chosen.length > most.files) {
      const tooMany = 'Mỗi hoạt động tối đa 32 tệp.';
      builder.status(tooMany, 'failure');
      throw new Error(tooMany);
    }
    const isInternal = chosen.some(({ name }) => looksInternal(name));
    setFiles(
      builder,
      activityId,
      chosen.map(({ id }) => id),
      isInternal,
    );
    builder.status('');
    modal.remove();
  });
}

/** An activity that is the teachers' own never becomes the learners' by its files. */
function setFiles(builder: Builder, activityId: string, assetIds: string[], isInternal: boolean): void {
  builder.editActivity(activityId, isInternal ? { assetIds, audience: 'teacher' } : { assetIds });
}

export function upload(builder: Builder, activityId: string): void {
  const held = () => builder.activity(activityId)?.assetIds ?? [];
  if (held().length >= most.files) throw new Error('Hoạt động đủ 32 nguồn. Bỏ bớt trước khi tải.');
  const modal = builder.modal(
    `Tải học liệu cho Buổi ${builder.open.plan.sessionNo}`,
    html`<form data-upload-source>
      ${fileField('Tệp học liệu', html`accept="${accepted}" required`)}
      <p class="cb-footnote">Tối đa 100 MB. Tệp được lưu riêng trên Cloud, chưa phát cho lớp.</p>
      <label class="course-check"><input type="checkbox" name="rights" required>Tôi có quyền đưa tệp này lên LMS và dùng cho khóa học.</label>
      <progress max="100" value="0" aria-label="Đang tải lên Cloud…" hidden></progress>
      ${statusLine('upload')}
      <button class="btn full">Tải lên và gắn vào hoạt động</button>
    </form>`,
  );
  listenToFilePickers(modal.dialog);
  const bar = elementIn(modal.dialog, 'progress', HTMLProgressElement);
  onSubmit(modal, async (data) => {
    const file = data.get('file');
    if (!(file instanceof File) || !file.name || !data.has('rights')) return;
    Object.assign(bar, { hidden: false, value: 0 });
    writeStatus(statusOf(modal), 'Đang tải lên Cloud…');
    const { id } = await storeSource(builder, file, (percent) => {
      bar.value = percent;
      writeStatus(statusOf(modal), `Đang tải lên Cloud · ${percent}%`);
    }).finally(() => {
      bar.hidden = true;
    });
    if (held().length >= most.files) {
      throw new Error('Đã tải tệp nhưng hoạt động đủ 32 nguồn. Chọn tệp sau khi bỏ bớt nguồn.');
    }
    setFiles(builder, activityId, [...new Set([...held(), id])], uploadLooksInternal(file.name));
    builder.status('Đã tải và gắn tệp Cloud. Lưu cấu trúc trước khi chuẩn bị cho lớp.');
    modal.remove();
  });
}

async function storeSource(
  builder: Builder,
  file: File,
  progress: (percent: number) => void,
): Promise<LibraryItem> {
  const course = builder.open;
  const { programId, sessionNo } = course.plan;
  const payload = { programId, sessionNo, rightsConfirmed: true } as const;
  const item = await wanted(builder, shared().uploadCourseSource(payload, file, progress));
  // A session that was added here joins the catalogue with its first file.
  course.catalog = await wanted(builder, shared().courseRequest({ programId, sessionNo: '' }));
  course.items = [...course.items.filter(({ id }) => id !== item.id), item];
  return item;
}
