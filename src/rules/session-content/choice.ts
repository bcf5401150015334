/**
 * Which text a class session shows. A class may have its own plan, a programme its standard; below both lies the
 * catalogue. One old record per session survives, and it belongs to exactly one class.
 */
import { fields, isRecord, type Unread } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ClassRecord, LessonTexts, ProgramId } from '../../records';

export type SessionContent = LessonTexts;

export const ALL_KEYS: readonly (keyof SessionContent)[] = ['sb', 'note', 'hw', 'esl', 'qa'];

export interface ClassPlan {
  /** In mode `standard` the class's own content lies idle. */
  readonly mode?: unknown;
  /** A field that is missing here is not the same as an empty one. */
  readonly custom?: unknown;
  readonly hasCustom?: unknown;
}

export interface Standard {
  readonly exists?: unknown;
  readonly content?: unknown;
  /** A list of staff links. */
  readonly staffLinks?: unknown;
}

export type CatalogContent = Partial<Pick<SessionContent, 'sb' | 'note' | 'hw'>>;

export interface LegacyContent {
  readonly classId?: unknown;
  readonly esl?: unknown;
  readonly qa?: unknown;
  readonly missing?: unknown;
  readonly denied?: unknown;
  /** A list of staff links, some of them known only by their library source. */
  readonly rows?: unknown;
}

type InnerSource = 'custom' | 'standard' | 'legacy' | 'none';

interface ResolvedContent extends SessionContent {
  readonly source: 'custom' | 'standard' | 'catalog';
  readonly innerSource: { readonly esl: InnerSource; readonly qa: InnerSource };
}

/** Whether the class has content of its own, in use or idle. */
export function planHasCustom(plan: ClassPlan | null | undefined): boolean {
  if (!isRecord(plan?.custom)) return false;
  if (typeof plan.hasCustom === 'boolean') return plan.hasCustom;
  const { custom } = plan;
  return plan.mode === 'custom' || ALL_KEYS.some((key) => trimmed(custom[key]) !== '');
}

export function standardContent(standard: Standard | null | undefined): Unread | null {
  return standard?.exists === true && standard.content ? fields(standard.content) : null;
}

export function legacyFor(
  legacy: LegacyContent | null | undefined,
  classId: ClassRecord['code'] | null | undefined,
): boolean {
  if (!legacy || legacy.missing || legacy.denied) return false;
  return text(classId) !== '' && text(legacy.classId) === text(classId);
}

interface ContentLayers {
  readonly plan?: ClassPlan | null;
  readonly std?: Standard | null;
  readonly catalog?: CatalogContent | null;
  readonly legacy?: LegacyContent | null;
  readonly classId?: ClassRecord['code'];
}

export function resolve(layers: ContentLayers | null | undefined): ResolvedContent {
  const { plan, std, catalog, legacy, classId } = layers ?? {};
  const custom = plan?.mode === 'custom' && isRecord(plan.custom) ? plan.custom : null;
  const standard = standardContent(std);
  // Class work, note and homework all come from one place: the class's plan, else the standard, else the catalogue.
  const shown = custom ?? standard ?? fields(catalog);
  const inner = (key: 'esl' | 'qa'): { value: string; source: InnerSource } => {
    if (custom && key in custom) return { value: text(custom[key]), source: 'custom' };
    if (standard) return { value: text(standard[key]), source: 'standard' };
    const old = legacyFor(legacy, classId) ? text(legacy?.[key]) : '';
    return old.trim() === '' ? { value: '', source: 'none' } : { value: old, source: 'legacy' };
  };
  const esl = inner('esl');
  const qa = inner('qa');
  return {
    sb: text(shown.sb),
    note: text(shown.note),
    hw: text(shown.hw),
    esl: esl.value,
    qa: qa.value,
    source: custom ? 'custom' : standard ? 'standard' : 'catalog',
    innerSource: { esl: esl.source, qa: qa.source },
  };
}

interface SourcePlace {
  readonly classId?: ClassRecord['code'];
  readonly programId?: ProgramId;
  readonly sessionNo?: number | string | null;
  /** The class has content of its own that is not in use. */
  readonly customIdle?: boolean;
}

export function sourceLabel(
  resolved: Pick<ResolvedContent, 'source'> | null | undefined,
  place: SourcePlace | null | undefined,
): string {
  const { classId, programId, sessionNo, customIdle } = place ?? {};
  const where = text(sessionNo) === '' ? 'buổi bổ trợ' : `buổi ${sessionNo}`;
  const idle = customIdle ? ' — lớp có bản riêng đang tạm không dùng' : '';
  if (resolved?.source === 'custom') return `Riêng lớp ${text(classId)} / ${where} — đã chỉnh cho lớp này`;
  if (resolved?.source === 'standard')
    return `Chuẩn khóa ${text(programId)} / ${where} (bản quản trị)${idle}`;
  return `Nội dung chuẩn của khóa (danh mục)${idle}`;
}
