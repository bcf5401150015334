import type { ListedMaterial } from '../../provider/contract';
import type { ClassRecord, User } from '../../records';
import { classIdOf } from '../frame/rights/class-rows';
import { keyedLoad } from '../kit/keyed-load';
import type { Portal } from '../portal';

/** Of all the child's classes: a material opens when one of its own sessions has ended. */
export const childSessions = keyedLoad({
  ask: async (data, { classes }: { child: User['uid']; classes: readonly ClassRecord['code'][] }) =>
    classes.length > 0 ? data.listSessionsRange('', '', classes) : [],
  failure: () => 'Không tải được lịch.',
  done: (page, phSchedRows) => page.setState({ phSchedRows }),
  // The materials just stay as they are, closed at first.
  failed: (page) => page.setState((now) => ({ phSchedRows: now.phSchedRows ?? [] })),
});

export const state = {
  /** The list to choose the child in view from. */
  phPickOpen: false,
};

export const methods = {
  /** The children whose records a parent may see. */
  activeChildren(this: Portal): number {
    return globalThis.OEPhView?.activeLinks(this.state.fbLinks).length ?? 0;
  },

  /** The materials that the child in view can open by now; null while that can't be told. */
  childMaterials(this: Portal): readonly ListedMaterial[] | null {
    const { fbMaterials, phChild, phSchedRows } = this.state;
    const schedule = globalThis.OEScheduleOps;
    const all = globalThis.OEPhView?.learnerMatsForChild(
      fbMaterials,
      phChild,
      globalThis.OEMaterials?.isStaffKind,
    );
    if (!fbMaterials || !all) return null;
    const rows = all.filter(({ visibility }) => visibility !== 'personal');
    // The server has already decided about these, and tells no more of them.
    const isOpaque = (row: object) => 'opaque' in row && Boolean(row.opaque);
    const opaque = rows.filter(isOpaque);
    if (!phSchedRows || !schedule) return opaque.length > 0 ? opaque : null;
    const released = schedule.releasedRows(rows, phSchedRows, schedule.todayVn(), schedule.nowMinVn());
    return rows.filter((row) => isOpaque(row) || released.includes(row));
  },
};

export function classesLoaded(page: Portal): void {
  if (page.myRole() === 'ph') page.loadOpsData(`ph:${page.state.phChild}`);
}

export function updated(page: Portal): void {
  const { phChild: child, fbClasses } = page.state;
  const isKnown = page.myRole() === 'ph' && child && fbClasses;
  childSessions(page).want(isKnown ? { child, classes: fbClasses.map(classIdOf) } : null);
}

export function onEscape(page: Portal): (() => void) | undefined {
  if (!page.state.phPickOpen) return undefined;
  const button = document.getElementById('oe-ph-pick') ? 'oe-ph-pick' : 'oe-ph-pick-home';
  return () => page.setState({ phPickOpen: false }, () => page.restoreOverlayFocus(button));
}

export function entered(page: Portal): void {
  if (page.state.phPickOpen) page.setState(state);
}
