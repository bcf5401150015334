import type { Portal } from '../portal';

export const LOADING = 'Đang tải…';

export type Child = NonNullable<ReturnType<typeof childOf>>;

/** The child in view, with the rules that its tabs need. Null when there is none. */
export function childOf(page: Portal) {
  const { OEPhView: view, OEProgressOps: progress, OEAssignOps: work } = globalThis;
  const { phChild: uid, phChildUser, fbAssignments, fbSubmissions, fbReports, fbMaterials } = page.state;
  if (!view || !progress || !work || !uid || page.activeChildren() === 0) return null;
  return {
    page,
    rules: { view, progress, work },
    uid,
    /** Empty until it is known: a uid says nothing to a parent. */
    name: phChildUser?.name || page.phTenCon(uid),
    due: view.dueWorkItems({ studentUid: uid, assignments: fbAssignments, submissions: fbSubmissions }),
    reviews: view.reportBundle(fbReports, fbMaterials, uid),
  };
}
