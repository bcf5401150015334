/** A parent follows one child at a time, and only reads. */
import { filled } from '../../common/record';
import { stageOf } from '../kit/stage';
import { tabs } from '../kit/tabs';
import type { Pages, Portal } from '../portal';
import { type Child, childOf } from './child';
import { childSessions } from './children';
import { homeworkOf } from './homework';
import { childPicker } from './picker';
import { resultsOf } from './results';
import { summaryOf } from './summary';

type Tab = 'tongquan' | 'baitap' | 'nhanxet' | 'hoclieu';

export const state: { readonly phTab: Tab } = { phTab: 'tongquan' };

export const pages: Pages = ['phHome'];

export const methods = {
  /** From a card of the summary, which goes with its tab: the keyboard carries on from the new one. */
  showParentTab(this: Portal, phTab: Tab): void {
    this.setState({ phTab }, () => document.getElementById(`oe-ph-tab-${phTab}`)?.focus());
  },
};

export function updated(page: Portal): void {
  const { phChild, fbClasses } = page.state;
  if (!phChild || !fbClasses) return;
  page.wantMaterials(`ph:${phChild}`);
  page.wantWork(`phw:${phChild}`);
  page.loadOpsData(`ph:${phChild}`);
}

export function bindings(page: Portal) {
  const { fbLinks, familyNotice } = page.state;
  const isParent = page.signedUser()?.role === 'ph';
  const links = isParent ? globalThis.OEPhView?.linksState(fbLinks) : undefined;
  const child = isParent ? childOf(page) : null;
  return {
    parentHome: {
      banner: page.catalogBanner(),
      areLinksLoading: links === 'loading',
      isEmpty: links === 'empty',
      notice: familyNotice,
      // Also while no child is in view, as when another window has taken the choice back.
      picker: links === 'ready' ? childPicker(page, 'oe-ph-pick-home') : null,
      goSchedule: page.goPage('adminSchedule'),
      child: child && pageOf(child),
    },
  };
}

function pageOf(child: Child) {
  const { page, name } = child;
  const { phTab, fbClasses, fbOpsErr } = page.state;
  return {
    name: name || '—',
    classes: classLines(child),
    tabs: tabsOf(page),
    tab: phTab,
    isLoading: !fbClasses && !fbOpsErr,
    loadingText: name ? `Đang tải hồ sơ của ${name}…` : 'Đang tải hồ sơ học viên…',
    records: page.opsStatus(),
    summary: phTab === 'tongquan' ? summaryOf(child) : null,
    homework: phTab === 'baitap' ? homeworkOf(child) : null,
    results: phTab === 'nhanxet' ? resultsOf(child) : null,
    materials: phTab === 'hoclieu' ? page.parentMaterials() : null,
  };
}

function classLines({ page, rules }: Child) {
  const { fbClasses } = page.state;
  const clock = globalThis.OEScheduleOps;
  return rules.view
    .classSide(fbClasses, childSessions(page).answer, clock?.todayVn(), clock?.nowMinVn())
    .map((line, place) => ({ ...line, stage: stageOf(filled(fbClasses)[place]?.programId) }));
}

function tabsOf(page: Portal) {
  const tab = (key: Tab, label: string, count = 0) => ({
    key,
    id: `oe-ph-tab-${key}`,
    label: count > 0 ? `${label} (${count})` : label,
  });
  const all = [
    tab('tongquan', 'Tổng quan'),
    tab('baitap', 'Bài tập', page.state.fbAssignments?.length),
    tab('nhanxet', 'Nhận xét & kết quả'),
    tab('hoclieu', 'Học liệu', page.childMaterials()?.length),
  ];
  return tabs(all, page.state.phTab, (phTab) => page.setState({ phTab }));
}
