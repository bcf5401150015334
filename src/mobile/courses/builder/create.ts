import { text } from '../../../common/text';
import { randomUuid } from '../../../common/uuid';
import { wanted } from '../../lessons/parts/attempt';
import { html } from '../../ui/html';
import { shared } from '../connection';
import type { Builder } from './builder';
import { onSubmit, statusLine } from './form-dialog';

export function createCourse(builder: Builder): void {
  // Once for the dialog: a second try after a lost answer must not make a second course.
  const programId = `C-${randomUuid()}`;
  const modal = builder.modal(
    'Tạo khóa học',
    html`<form data-create-course>
      <label>Tên khóa học<input name="name" required maxlength="120" placeholder="Ví dụ: Tiếng Anh giao tiếp cơ bản" autofocus></label>
      <label>Số buổi dự kiến<input type="number" name="sessions" required min="1" max="300" value="12"></label>
      <p class="cb-footnote">Bạn có thể thêm buổi và hoạt động sau. Nội dung chỉ đến người học khi được phát cho lớp.</p>
      ${statusLine('create')}
      <button class="btn full">Tạo và bắt đầu soạn</button>
    </form>`,
  );
  onSubmit(modal, async (data) => {
    const course = { programId, name: text(data.get('name')), sessions: Number(data.get('sessions')) };
    const made = await wanted(builder, shared().coursePlanRequest('/course-create', course));
    await builder.loadCourses();
    await builder.selectCourse(made.programId);
    builder.status(`Đã tạo khóa ${made.name}. Bắt đầu soạn từng buổi.`);
    modal.remove();
  });
}
