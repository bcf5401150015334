/*
 * Derives the tables of kinds and groups from the shared list of material kinds, and answers from
 * them which label, group, visibility and audience text a material has. The tables are built once
 * when the module loads and keep the order of the shared list. Lookups take unknown values, so ids
 * from forms or stored records can be passed unchecked.
 */
import {
  isStaffKind,
  type MaterialGroup,
  materialKindIds,
  materialKinds,
} from '../../common/centre/material-kinds';
import type { Loose } from '../../common/record';
import { text } from '../../common/text';
import type { Material, MaterialKind } from '../../records';

interface Kind {
  readonly id: MaterialKind;
  readonly label: string;
  /** The usual visibility of this kind. That of one record is decided by `visibilityOf`. */
  readonly visibility: Material['visibility'];
}

interface Group {
  readonly id: string;
  readonly label: string;
  readonly kinds: readonly MaterialKind[];
}

export const KINDS: readonly Kind[] = materialKindIds.map((id) => {
  const { label, visibility } = materialKinds[id];
  return { id, label, visibility };
});

/** Never for learners or parents. */
export const STAFF_KINDS: Readonly<Partial<Record<MaterialKind, 1>>> = Object.fromEntries(
  materialKindIds.filter(isStaffKind).map((id) => [id, 1]),
);

/**
 * The Record type makes the compiler ask for a label for every group. The order of the keys here
 * becomes the order of GROUPS.
 */
const groups: Readonly<Record<MaterialGroup, string>> = {
  L1: 'L1 · Slide',
  L2: 'L2 · Sách · giáo án',
  L3: 'L3 · Bài tập · kiểm tra',
  L4: 'L4 · Khác (đáp án, báo cáo)',
};

export const GROUPS: readonly Group[] = Object.entries(groups).map(([id, label]) => ({
  id,
  label,
  kinds: materialKindIds.filter((kind) => materialKinds[kind].group === id),
}));

/**
 * An id outside the table gives null, which checkMeta turns into its refusal of the kind.
 */
export function kindOf(id: unknown): Kind | null {
  return KINDS.find((kind) => kind.id === id) ?? null;
}

/**
 * An unknown kind is shown by its own id, so the label doesn't vanish.
 */
export function kindLabel(id: unknown): string {
  return kindOf(id)?.label ?? text(id);
}

export function groupOf(kind: unknown): Group | null {
  return GROUPS.find(({ kinds }) => kinds.some((id) => id === kind)) ?? null;
}

/**
 * isTemplate matters for progress reports alone: true gives teacher, while the string 'true' gives
 * personal.
 */
export function visibilityOf(kind: unknown, isTemplate?: unknown): Material['visibility'] {
  if (isStaffKind(kind)) return 'teacher';
  if (kind !== 'progressReport') return 'enrolled';
  return isTemplate === true ? 'teacher' : 'personal';
}

/** Who can see the material, in the words shown beside it. */
export function audienceLabel(row: Loose<Material> | null | undefined): string {
  if (!row) return '';
  if (row.isTemplate === true) return 'Mẫu nội bộ — chỉ giáo viên lớp';
  // Answer keys are a staff kind too, so their own wording must be tried before the general one
  // below.
  if (row.kind === 'answerKey') return 'Đáp án — chỉ giáo viên lớp';
  if (isStaffKind(row.kind)) return 'Tài liệu nội bộ — chỉ giáo viên';
  if (row.visibility === 'personal') return 'Tài liệu cá nhân — đúng một học viên và phụ huynh';
  if (row.classId) return `Học liệu chung — học viên lớp ${row.classId}`;
  return 'Học liệu chung cấp khóa — giáo viên khóa (chưa tới học viên cho tới khi gắn lớp)';
}
