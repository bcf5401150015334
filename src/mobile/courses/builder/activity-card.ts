import type { Activity } from '../../../provider/shared-demo/protocol';
import { flag, icon } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { audienceLabels, typeLabels } from './plan';
import { isReadOnly, type OpenCourse } from './state';

export function activityCard(course: OpenCourse, activity: Activity, index: number): Html {
  const { plan, items, openActivity } = course;
  const { id } = activity;
  const position = index + 1;
  const field = (name: keyof Activity) => html`data-act-field="${name}" data-id="${id}"`;
  const chips = activity.assetIds.map((assetId) => {
    const name = items.find((item) => item.id === assetId)?.name;
    return name
      ? html`<li data-no-translate>${name}</li>`
      : html`<li class="cb-missing">Nguồn chưa có ở buổi này</li>`;
  });
  return html`<details class="fold cb-activity cb-tone-${index % 3}" data-activity="${id}" ${flag('open', id === openActivity)}>
    <summary>
      <span class="cb-number">${position}</span><span class="body">${activitySummary(activity)}</span>${icon('expand_more')}
    </summary>
    <fieldset class="fold-body" role="none" ${flag('disabled', isReadOnly(course))}>
      <label>Tên hoạt động<input ${field('title')} required maxlength="180" value="${activity.title}"></label>
      <div class="cb-pair">
        <label>Loại<select ${field('type')}>${options(typeLabels, activity.type)}</select></label>
        <label>Đối tượng<select ${field('audience')}>${options(audienceLabels, activity.audience)}</select></label>
      </div>
      <label>Hướng dẫn / nội dung<textarea ${field('instruction')} maxlength="3000">\n${activity.instruction}</textarea></label>
      <ul class="cb-chips">${chips}</ul>
      <div class="cb-tools">
        <button type="button" class="btn quiet" data-builder-attach="${id}">Chọn tệp Cloud</button>
        <button type="button" class="btn quiet" data-builder-upload="${id}">Tải tệp mới</button>
        <span class="cb-order">
          <button type="button" class="iconbtn" aria-label="Đưa hoạt động ${position} lên" data-builder-move="${id}" data-direction="-1" ${flag('disabled', index === 0)}>↑</button>
          <button type="button" class="iconbtn" aria-label="Đưa hoạt động ${position} xuống" data-builder-move="${id}" data-direction="1" ${flag('disabled', position === plan.activities.length)}>↓</button>
          <button type="button" class="btn link cb-remove" data-builder-remove="${id}">Xóa</button>
        </span>
      </div>
    </fieldset>
  </details>`;
}

export function activitySummary({ title, type, audience, assetIds }: Activity): Html {
  const content = assetIds.length > 0 ? `${assetIds.length} tệp Cloud` : 'Nội dung tự soạn';
  const facts = [typeLabels[type], content, ...(audience === 'teacher' ? ['Nội bộ'] : [])];
  return html`<b data-no-translate>${title}</b> <small>${facts.join(' · ')}</small>`;
}

function options(labels: Readonly<Record<string, string>>, chosen: string): Html[] {
  return Object.entries(labels).map(
    ([value, label]) =>
      html`<option value="${value}" ${flag('selected', value === chosen)}>${label}</option>`,
  );
}
