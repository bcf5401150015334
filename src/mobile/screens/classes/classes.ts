/*
 * Paints the classes screen: the filterable list, or one class when the route carries an id.
 * Before either is drawn, an administrator's model is completed with summaries and seats, because
 * the class cards take teachers, progress and head count from there. Other roles go on with the
 * model as it came.
 */
import { text } from '../../../common/text';
import type { Model } from '../../model';
import { badge, btn, empty } from '../../ui/blocks';
import { filterSelect } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { emptyLine, searchField } from '../../ui/parts';
import type { Screen, View } from '../screen';
import { classCard, statusLabels } from './class-card';
import { oneClass } from './one-class';

export const classes: Screen = { title: 'Lớp học', paint };

async function paint(view: View): Promise<Html> {
  const { params, model } = view;
  const known = await withCounts(view);
  if (!params.id) return classList(view, known);
  const found = model.classes.find(({ id }) => id === params.id);
  return found ? oneClass(view, known, found) : empty('Không có quyền hoặc lớp không còn tồn tại.');
}

/** An administrator's model leaves out the class summaries, one read per class; only this screen needs them. */
async function withCounts({ user, params, model, runtime: { read } }: View): Promise<Model> {
  if (user.role !== 'admin') return model;
  // With an id in the route only that class is read, so opening one of 40 classes costs one
  // summary and not 40. An unknown id leaves the list empty and no summary is read.
  const ids = model.classes.map(({ id }) => id).filter((id) => !params.id || id === params.id);
  const summaries = await Promise.all(ids.map((id) => read('mobileClassSummary', id)));
  // A new object, so that the model handed to the screen stays as it was. The seats are asked for
  // in one read for all ids.
  return { ...model, summaries, seats: await read('classSeatsFor', ids) };
}

/**
 * Roles that are absent here get the general heading from the list.
 */
const headings: Readonly<Record<string, string>> = { admin: 'Quản lý lớp học', ph: 'Lớp của con' };

function classList({ user: { role } }: View, model: Model): Html {
  const { length } = model.classes;
  return html`<div class="class-list" data-filter-group>
    <div class="heading list-heading"><h2>${headings[role] ?? 'Lớp học của bạn'}</h2>${badge(`${length} lớp`)}
      ${role === 'admin' ? btn('Tạo lớp mới', 'classEdit') : ''}</div>
    <div class="card filters">
      ${searchField('Tìm lớp theo mã, chương trình hoặc giáo viên', 'Tìm lớp hoặc giáo viên')}
      ${filterSelect('Trạng thái lớp', 'status', 'Tất cả trạng thái', Object.entries(statusLabels))}
    </div>
    ${model.classes.map((row) =>
      classCard(model, role, row, btn(`Mở lớp ${text(row.code)}`, 'classes', { id: row.id }, 'line full')),
    )}
    ${emptyLine('Chưa có lớp phù hợp trong quyền truy cập.', length > 0)}
  </div>`;
}
