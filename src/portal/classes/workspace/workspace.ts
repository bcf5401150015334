import type { ClassRecord } from '../../../records';
import { begin, causeOf, load } from '../../kit/load';
import { stageOf } from '../../kit/stage';
import { tabs } from '../../kit/tabs';
import type { Pages, Portal } from '../../portal';
import { today } from '../words';
import { isTab, type TabKey, tabLabels } from './tab';

interface Workspace {
  readonly classId: ClassRecord['code'];
  readonly tab: TabKey;
  /** The Monday of the week in view. */
  readonly schedFrom: string;
  /** The last day of the four weeks whose records are in view. */
  readonly recTo: string;
}

interface State {
  readonly cw: Workspace;
}

export const state: State = { cw: { classId: '', tab: 'overview', schedFrom: '', recTo: '' } };

/** The open tab is read again whenever `_cwReq` rises. */
export const fields = { _cwOpenReq: 0, _cwReq: 0 };

export const pages: Pages = ['adminClass'];

export const methods = {
  /** The page stays as it is until the class is known to exist. */
  async openClassWorkspace(this: Portal, typed: ClassRecord['code'], tab?: string): Promise<void> {
    const classId = typed.trim().toUpperCase();
    if (!classId || !this.isAdminNow()) return;
    await load(begin(this, '_cwOpenReq'), () => this.fetchClass(classId), {
      done: (cls) =>
        cls
          ? open(this, classId, isTab(tab) ? tab : 'overview')
          : this.cwRefuse(`Không mở được hồ sơ lớp “${classId}”: lớp không tồn tại hoặc liên kết sai.`),
      failed: (error) => this.cwRefuse(`Không mở được hồ sơ lớp: ${causeOf(error)}`),
    });
  },

  cwPatch(this: Portal, patch: Partial<Workspace>): void {
    this.setState(({ cw }) => ({ cw: { ...cw, ...patch } }));
  },

  cwTab(this: Portal, tab: TabKey): void {
    this._cwReq += 1;
    this.cwPatch({ tab });
    this.setState({ rosterAsk: '', classNotice: null });
  },

  /** The class and the open tab. Where the class can't be read, the known one stays. */
  cwReload(this: Portal): void {
    this._cwReq += 1;
    this.fetchClass(this.state.cw.classId).catch(() => null);
    this.forceUpdate();
  },
};

function open(page: Portal, classId: ClassRecord['code'], tab: TabKey): void {
  const schedFrom = globalThis.OEScheduleOps?.startOfWeek(today()) ?? '';
  page._cwReq += 1;
  page.setState({
    cw: { classId, tab, schedFrom, recTo: today() },
    cwReturn: null,
    classEditCode: classId,
    classNotice: null,
    enrollNotice: null,
    rosterAsk: '',
  });
  page.goPage('adminClass')();
}

export function dialogClosed(page: Portal): undefined {
  if (page.state.page === 'adminClass' && page.state.cw.classId && page.isAdminNow()) page.cwReload();
}

export function updated(page: Portal): void {
  const { cw, modal, classEditCode } = page.state;
  if (!cw.classId) page.setState({ page: 'adminClasses' });
  // The enrolment dialog lets another class be chosen; the workspace's own buttons must not follow it there.
  else if (!modal && classEditCode !== cw.classId) page.setState({ classEditCode: cw.classId });
  page.ensureClasses([cw.classId]);
}

const allTabs = Object.keys(tabLabels)
  .filter(isTab)
  .map((key) => ({ key, label: tabLabels[key], id: `oe-cw-tab-${key}` }));

export function bindings(page: Portal) {
  const { cw, modal, classNotice } = page.state;
  return {
    workspace: cw.classId
      ? {
          ...cw,
          stage: stageOf(page.lastKnownClass(cw.classId)?.programId),
          tabs: tabs(allTabs, cw.tab, (tab) => page.cwTab(tab)),
          notice: modal === 'class' ? null : classNotice,
          back: page.goPage('adminClasses'),
        }
      : null,
  };
}
