/*
 * Turns the model's grades and reports into two titled sections, using the item builders of the
 * shared progress screen. It takes just the markup from each item.
 */
import { viewedLearner } from '../../mobile/model/viewed-learner';
import { gradeItem, progress as onPhone, reportItem } from '../../mobile/screens/progress';
import type { Screen, View } from '../../mobile/screens/screen';
import { empty, type HistoryItem, section } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';

/** Grades and reports one below the other, as the model has just read them. */
export const progress: Screen = { title: onPhone.title, paint };

/**
 * Without a viewed learner there is nobody whose results could be shown, so a request to choose a
 * child replaces both sections.
 */
function paint({ user, model }: View): Html {
  if (!viewedLearner(user)) return empty('Chọn con đã được duyệt liên kết trước.');
  const grades = model.grades.map((grade) => gradeItem(model, grade));
  return html`${listed('Kết quả đã công bố', grades, 'Chưa có điểm đã công bố.')}
    ${listed('Nhận xét & báo cáo', model.reports.map(reportItem), 'Chưa có báo cáo đã công bố.')}`;
}

/**
 * An empty list still gets its title, with `none` beneath it.
 */
function listed(title: string, items: readonly HistoryItem[], none: string): Html {
  return section(title, items.length > 0 ? items.map((item) => item.html) : empty(none));
}
