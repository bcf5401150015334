import { filled, type Loose, type Rows } from '../../common/record';
import type { Certificate, Grade, Material, ProgressReport } from '../../records';
import { rowsForChild } from './children';

const isPublished = (row: { readonly status?: unknown }) => row.status === 'published';

export function publishedGradesForChild<Row extends Loose<Grade>>(
  grades: Rows<Row>,
  childUid: unknown,
): Row[] {
  return rowsForChild(grades, childUid).filter(isPublished);
}

interface ReportBundle<Report, File> {
  readonly structured: readonly Report[];
  readonly files: readonly File[];
  readonly hasStructured: boolean;
  readonly hasFiles: boolean;
  readonly empty: boolean;
  readonly hideEmptyCard: boolean;
  readonly structuredEmptyNote: string;
  readonly emptyNote: string;
}

/** The teachers' reviews of the child and the report files uploaded for it. */
export function reportBundle<Report extends Loose<ProgressReport>, File extends Loose<Material>>(
  reports: Rows<Report>,
  materials: Rows<File>,
  childUid: unknown,
): ReportBundle<Report, File> {
  const structured = rowsForChild(reports, childUid).filter(isPublished);
  const files = rowsForChild(materials, childUid).filter(
    (row) => isPublished(row) && row.visibility === 'personal',
  );
  const hasStructured = structured.length > 0;
  const hasFiles = files.length > 0;
  const empty = !hasStructured && !hasFiles;
  return {
    structured,
    files,
    hasStructured,
    hasFiles,
    empty,
    hideEmptyCard: empty,
    structuredEmptyNote: hasFiles && !hasStructured ? 'Giáo viên chưa viết nhận xét kỳ học.' : '',
    emptyNote: empty ? 'Giáo viên chưa công bố nhận xét nào cho con.' : '',
  };
}

export function resultsBundle<Cert extends Loose<Certificate>, Score extends Loose<Grade>>(
  certificates: Rows<Cert>,
  grades: Rows<Score>,
  childUid: unknown,
): { readonly certs: readonly Cert[]; readonly grades: readonly Score[]; readonly hasContent: boolean } {
  const certs = rowsForChild(certificates, childUid).filter(({ status }) => status !== 'revoked');
  const published = publishedGradesForChild(grades, childUid);
  return { certs, grades: published, hasContent: certs.length > 0 || published.length > 0 };
}

/** The materials open to the child, of all its classes. */
export function learnerMatsForChild<Row extends Loose<Material>>(
  materials: Rows<Row>,
  childUid: unknown,
  isStaffKind?: ((kind: Row['kind']) => boolean) | null,
): Row[] {
  return filled(materials).filter((row) => {
    if (!isPublished(row) || row.isTemplate === true || isStaffKind?.(row.kind)) return false;
    return (
      row.visibility === 'enrolled' ||
      (row.visibility === 'personal' && rowsForChild([row], childUid).length > 0)
    );
  });
}
