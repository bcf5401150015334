/*
 * Draws the content tab of the open lesson and keeps its loads in step with that lesson. On an
 * update the current key goes to the plan and standard loads, and the old staff record is asked
 * for; the bindings then read whatever has been answered and cut long texts to a preview. One key
 * in the page's state names the block that shows whole, so opening one closes another. When loads
 * are outdated, both answers are forgotten and a later update asks again.
 */
import type { Pages, Portal } from '../../portal';
import { type Layers, layersOf, lessonKey, sessPlanLoad, sessStdLoad } from './layers';

/** The one long text that shows whole. The learner's lesson page has such blocks too. */
export const state = { sExpandKey: '' };

export const pages: Pages = ['gvSession'];

export const methods = {
  /** The lesson's plan and standard may not be shown any more, or have changed: the page reads them again. */
  dropSessionContent(this: Portal): void {
    sessPlanLoad(this).forget();
    sessStdLoad(this).forget();
  },
};

export function loadsOutdated(page: Portal): void {
  page.dropSessionContent();
}

/**
 * Can run many times for one lesson: `loadStaffSession` returns early when the record is held, is
 * being asked for, or there is no key.
 */
export function updated(page: Portal): void {
  const key = lessonKey(page);
  sessPlanLoad(page).want(key);
  sessStdLoad(page).want(key);
  page.loadStaffSession(key?.sessionId);
}

export function bindings(page: Portal) {
  if (page.state.gvTab !== 'content') return { lessonContent: null };
  const layers = layersOf(page);
  const { classId, programId, sessionNo, lesson, plan, content, isReady } = layers;
  const rules = globalThis.OESessionContent;
  // The class has content of its own, but its plan is set to follow the standard; the source label
  // is told so.
  const customIdle = plan?.mode === 'standard' && rules?.planHasCustom(plan);
  const { error, reload } = sessStdLoad(page);
  return {
    lessonContent: {
      source: isReady
        ? rules?.sourceLabel(content, { classId, programId, sessionNo, customIdle })
        : 'Đang tải nội dung đào tạo của buổi…',
      tone: isReady && content?.source === 'custom' ? 'warn' : '',
      canEdit: page.isAdminNow() && Boolean(lesson.id),
      edit: () => page.openSessPlan(),
      error:
        error &&
        `Chưa tải được bản chuẩn khóa của buổi (${error}). Trang đang hiện nội dung dự phòng — tải lại trang để thử lại.`,
      retry: reload,
      blocks: blocksOf(page, layers),
    },
  };
}

function blocksOf(page: Portal, { classId, programId, content }: Layers) {
  if (!content) return [];
  // ESL and quality activities each carry their own source, which may differ from that of the
  // other blocks, so only their labels get a tag.
  const innerSrcTag = {
    custom: ` · riêng lớp ${classId}`,
    standard: ` · chuẩn khóa ${programId}`,
    legacy: ` · kho cũ lớp ${classId}`,
    none: '',
  };
  const blocks = [
    { key: 'gv-sb', label: 'Nội dung trên lớp (PĐT yêu cầu)', whole: page.tidyText(content.sb) },
    { key: 'gv-note', label: 'Ghi chú của Phòng Đào Tạo', whole: content.note },
    { key: 'gv-hw', label: 'Bài tập về nhà cần giao', whole: content.hw },
    {
      key: 'gv-esl',
      label: `Hoạt động ESL gợi ý${innerSrcTag[content.innerSource.esl]}`,
      whole: content.esl,
    },
    {
      key: 'gv-qa',
      label: `Hoạt động kiểm định chất lượng${innerSrcTag[content.innerSource.qa]}`,
      whole: content.qa,
    },
  ];
  return blocks
    .filter(({ whole }) => whole.trim() !== '')
    .map(({ key, label, whole }) => {
      // Without a preview the whole text stands in and `clipped` is false, so the block isn't
      // marked as long.
      const { text = whole, clipped = false } = globalThis.OESessions?.preview(whole) ?? {};
      const isExpanded = page.state.sExpandKey === key;
      return {
        key,
        label,
        text: isExpanded ? whole : text,
        isLong: clipped,
        isExpanded,
        toggleLabel: isExpanded ? 'Thu gọn' : 'Xem đủ nội dung',
        toggle: () => page.setState({ sExpandKey: isExpanded ? '' : key }),
      };
    });
}
