/** What the views of the coverage dialog share: the programme's records, and how one of them is worded. */
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { DataOperations, Row, SessionLinkAnswer } from '../../../provider/contract';
import type { Material, ProgramId } from '../../../records';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';

export type MaterialRow = Row<Material>;
export type View = 'prog' | 'sess' | 'mat' | 'pub' | 'map';

export const course = keyedLoad({
  async ask(data: DataOperations, programId: ProgramId, page) {
    if (!data.listMaterialsOfProgram) throw new Error('Chưa nối được kho học liệu.');
    await page.loadR4Cov(programId);
    return data.listMaterialsOfProgram(programId);
  },
  failure: (error) => reasonOf(error, 'Không tải được học liệu của khóa.'),
});

export const showsView =
  (view: View) =>
  ({ state }: Portal): boolean =>
    state.modal === 'r4' && state.r4View === view;

/** Null until they are read. */
export const recordsOf = (page: Portal): readonly MaterialRow[] | null =>
  course(page).answer?.rows.filter(({ archived }) => !archived) ?? null;

export const recordOf = (page: Portal, id: Material['id']): MaterialRow | undefined =>
  recordsOf(page)?.find((record) => record.id === id);

/** The records are read, and the one that the view is about is not among them. */
export function isRecordGone(page: Portal): boolean {
  const { answer, busy } = course(page);
  return answer !== null && !busy && !recordOf(page, page.state.r4MatId);
}

export const listed = (sessions: readonly unknown[]): string => sessions.join(', ');

export const kindOf = (kind: unknown): string => globalThis.OEMaterials?.kindLabel(kind) || 'Chưa rõ nhóm';

export const scopeOf = ({ classId }: { readonly classId?: string | null }): string =>
  classId ? `Lớp ${classId}` : 'Cấp khóa';

export function stateOf(record: MaterialRow) {
  if (!globalThis.OER4?.hasFile(record)) return { state: 'Chưa có tệp', tone: 'danger' };
  return record.status === 'published'
    ? { state: 'Đã phát hành', tone: 'ok' }
    : { state: 'Nháp', tone: 'warn' };
}

/** With its size, which tells a replaced file from one of the same name. */
export function fileLine(page: Portal, record: MaterialRow): string {
  const { sourceType, url, storagePath, fileSize } = record;
  if (sourceType === 'url') return text(url);
  if (!storagePath) return '';
  return dotted(
    page.fileName(record),
    fileSize && (fileSize < 1024 ? '< 1 KB' : `${Math.round(fileSize / 1024)} KB`),
  );
}

/** Shows the record, as it is on the screen, at one session more or less. */
export function tie(
  page: Portal,
  record: MaterialRow,
  no: number,
  on: boolean,
  outcome: (answer: SessionLinkAnswer) => string,
): Promise<SessionLinkAnswer | null> {
  const wanted = tied(record, no, on);
  return page.r4Write(
    (data) => data.linkMaterialSession(record.id, no, on),
    (answer) => {
      page.patchMaterial(record.id, wanted);
      return outcome(answer);
    },
    (data) => page.materialChanges(data, record, wanted),
  );
}

export function tied(record: MaterialRow, no: number, on: boolean): Partial<Material> {
  const rules = globalThis.OER4;
  return (on ? rules?.linkPatch : rules?.unlinkPatch)?.(record, no, sessionsOf(record).numbers) ?? {};
}

/** A record that nobody has linked by hand shows wherever the catalogue names its source. */
export function sessionsOf(record: MaterialRow) {
  const rules = globalThis.OER4;
  const isExplicit = Boolean(rules?.isExplicit(record));
  const numbers =
    (isExplicit ? rules?.sessionsOf(record) : rules?.catalogSessionsOf(record.programId, record.sourceId)) ??
    [];
  const line =
    numbers.length > 0
      ? `buổi ${listed(numbers)}${isExplicit ? '' : ' (theo mục lục)'}`
      : `chưa gắn buổi${isExplicit ? ' nào' : ''}`;
  return { numbers, line, isByCatalog: !isExplicit && numbers.length > 0 };
}
