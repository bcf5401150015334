/** What the store's filters and the material form offer. */
import { text } from '../../common/text';
import type { Portal } from '../portal';

/** "L3 · Phiếu bài tập". */
export function groupedKind(kind: unknown): string {
  // Without the rules the plain kind is shown. Empty parts are filtered out, so a kind with no
  // group gets no separator in front.
  const rules = globalThis.OEMaterials;
  return [rules?.groupOf(kind)?.id, rules?.kindLabel(kind) ?? text(kind)].filter(Boolean).join(' · ');
}

export const kindChoices = () =>
  (globalThis.OEMaterials?.KINDS ?? []).map(({ id }) => ({ id, label: groupedKind(id) }));

export function programLabel(page: Portal, programId: string): string {
  // Both null and 0 leave the number of sessions out of the label.
  const sessions = declaredSessions(programId);
  return page.progName(programId) + (sessions ? ` · ${sessions} buổi` : '');
}

/**
 * Null stands for an unknown programme as well as for a table that isn't there.
 */
export const declaredSessions = (programId: string): number | null =>
  globalThis.OE_PROGRAMS?.find(({ id }) => id === programId)?.sessions ?? null;

export const programChoices = (page: Portal) =>
  (globalThis.OE_PROGRAMS ?? []).map(({ id }) => ({ id, label: programLabel(page, id) }));

/**
 * A class without a code goes by its id. The row's own programme name is used only when progName
 * gives nothing.
 */
export const classChoices = (page: Portal, picker: 'matForm' | 'matFilter') =>
  page.classPickSource(picker).map(({ id, code = id, programId, programName }) => ({
    code,
    label: `${code} · ${page.progName(programId) || text(programName)}`,
  }));
