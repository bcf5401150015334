/** What stands in the editors of a session's content when they open. */
import { fields, list } from '../../common/record';
import { text } from '../../common/text';
import {
  type CatalogContent,
  type ClassPlan,
  planHasCustom,
  type SessionContent,
  type Standard,
  standardContent,
} from './choice';

interface StandardDraft extends SessionContent {
  /** Material ids. */
  readonly staffLinks: readonly string[];
}

/** The old records of single classes are never offered for a whole programme. */
export function standardDraft(
  standard: Standard | null | undefined,
  catalog: CatalogContent | null | undefined,
): StandardDraft {
  const stored = standardContent(standard);
  const { sb, note, hw, esl, qa } = stored ?? { ...fields(catalog), esl: '', qa: '' };
  const links = stored ? list(standard?.staffLinks) : [];
  return {
    sb: text(sb),
    note: text(note),
    hw: text(hw),
    esl: text(esl),
    qa: text(qa),
    staffLinks: links.map((link) => text(fields(link).materialId)).filter(Boolean),
  };
}

/** The class's own texts, idle and empty ones included; what it lacks starts from what it shows now. */
export function classDraft(
  plan: ClassPlan | null | undefined,
  shown: Partial<SessionContent> | null | undefined,
): SessionContent {
  const own = planHasCustom(plan) ? fields(plan?.custom) : {};
  const { sb, note, hw, esl, qa } = { ...shown, ...own };
  return { sb: text(sb), note: text(note), hw: text(hw), esl: text(esl), qa: text(qa) };
}
