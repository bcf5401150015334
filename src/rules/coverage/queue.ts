/** The library sources that the catalogue names, each with the records that stand for it, and the next step. */

import { groupedBy } from '../../common/lists';
import { filled, type Rows } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { CoverageItem, CoverageProgram } from '../../curriculum-tables';
import type { ClassRecord, Material, ProgramId } from '../../records';
import { plainNumber, programOf } from './programs';
import { isMappable, NEXT_STEP, nextStep, reasonLabel } from './reasons';
import { hasFile, isExplicit, liveRecords, type MaterialRecord, sessionsOf } from './records';

interface Source {
  readonly sourceId: string;
  readonly reason: string;
  readonly kind: string;
  readonly name: string;
  readonly bytes: number;
  /** As the catalogue writes them. */
  readonly sessions: readonly string[];
}

/**
 * One record seen from its source. An empty classId marks a programme-level record, and queueItem
 * relies on that to tell the two levels apart.
 */
export interface SourceLink {
  readonly id: Material['id'];
  readonly classId: ClassRecord['code'] | '';
  readonly status: string;
  readonly hasFile: boolean;
  readonly title: string;
  readonly explicit: boolean;
  readonly sessions: readonly number[];
}

export interface QueueItem extends Source {
  readonly shared: boolean;
  readonly dup: boolean;
  readonly state: 'open' | 'pending' | 'mapped';
  readonly links: readonly SourceLink[];
  readonly progLinkId: Material['id'] | '';
  readonly uncoveredSessions: readonly string[];
  readonly canMap: boolean;
  readonly reasonLabel: string;
  readonly nextStep: string;
  readonly sharedNote: string;
  readonly dupNote: string;
}

interface QueueFilter {
  readonly reason?: string;
  readonly state?: string;
  readonly sessionNo?: string | number | null;
  readonly term?: string;
}

/**
 * Builds the whole queue of the programme first and filters last, because the state, shared and
 * dup filters test values that exist only after sources and records are joined. An unknown
 * programme gives an empty list.
 */
export function queueFor(
  programId: ProgramId | null | undefined,
  rows: Rows<MaterialRecord>,
  filter?: QueueFilter | null,
): QueueItem[] {
  const program = programOf(programId);
  if (!program) return [];
  // Records without a source id can't stand for any catalogue source, so they are dropped before
  // grouping.
  const sourced = liveRecords(rows).filter(({ sourceId }) => text(sourceId));
  const bySource = groupedBy(sourced, ({ sourceId }) => text(sourceId));
  return sourcesOf(program)
    .map((source) => queueItem(source, bySource.get(source.sourceId) ?? []))
    .filter((item) => passes(item, filter ?? {}));
}

/** Each source once, in the order of the catalogue and as its first session describes it. */
function sourcesOf(program: CoverageProgram): Source[] {
  // A Map keeps insertion order, which is what keeps the catalogue's order. A source named in
  // sessions 3 and 5 gives one entry with sessions "3" and "5"; the Set absorbs a second mention
  // within the same session.
  const found = new Map<string, { readonly item: CoverageItem; readonly sessions: Set<string> }>();
  for (const session of program.s) {
    for (const item of session.it) {
      // A later mention reuses the stored entry, so its own reason, name and size are ignored.
      const source = found.get(item[0]) ?? { item, sessions: new Set() };
      source.sessions.add(text(session.no));
      found.set(item[0], source);
    }
  }
  return [...found.values()].map(({ item: [sourceId, reason, kind, name, bytes], sessions }) => ({
    sourceId,
    reason,
    kind: text(kind),
    name: name || sourceId,
    bytes,
    sessions: [...sessions],
  }));
}

function queueItem(source: Source, records: readonly MaterialRecord[]): QueueItem {
  // Session labels without a plain number drop out here, so they count neither towards shared nor
  // as uncovered.
  const numbers = source.sessions.flatMap((no) => plainNumber(no) ?? []);
  const links = records.map((record) => linkOf(record, numbers));
  // A class's record serves that class alone; the programme still needs its own.
  const programLinks = links.filter((link) => link.classId === '');
  // With catalogue sessions 3 and 5 and one programme record linked by hand to 3, the covered set
  // is {3} and "5" stays uncovered. A programme record without hand links covers both.
  const covered = new Set(programLinks.flatMap((link) => link.sessions));
  const shared = numbers.length > 1;
  const dup = programLinks.length > 1;
  // The state looks at all links, class records included, while dup, progLinkId and the uncovered
  // sessions look at programme links alone. So an item can be mapped and still have uncovered
  // sessions.
  return {
    ...source,
    shared,
    dup,
    state: links.length === 0 ? 'open' : links.some((link) => link.hasFile) ? 'mapped' : 'pending',
    links,
    progLinkId: programLinks[0]?.id ?? '',
    uncoveredSessions: numbers.filter((number) => !covered.has(number)).map(String),
    canMap: isMappable(source.reason),
    reasonLabel: reasonLabel(source.reason),
    nextStep: nextStep(source.reason),
    sharedNote: shared ? NEXT_STEP.shared : '',
    dupNote: dup ? NEXT_STEP.dup : '',
  };
}

/**
 * Sessions chosen by hand replace the catalogue's entirely; without them the record inherits every
 * numbered session of its source. The array is copied so that links don't share one.
 */
function linkOf(record: MaterialRecord, catalogNumbers: readonly number[]): SourceLink {
  const explicit = isExplicit(record);
  return {
    id: text(record.id),
    classId: text(record.classId),
    status: text(record.status) || 'draft',
    hasFile: hasFile(record),
    title: text(record.title),
    explicit,
    sessions: explicit ? sessionsOf(record) : [...catalogNumbers],
  };
}

/**
 * All given criteria must hold; an empty one lets everything through.
 */
function passes(item: QueueItem, { reason, state, sessionNo, term }: QueueFilter): boolean {
  if (reason === 'shared' && !item.shared) return false;
  if (reason === 'dup' && !item.dup) return false;
  // "shared" and "dup" are tested above on computed flags; any other value must equal the source's
  // own reason.
  if (reason && reason !== 'shared' && reason !== 'dup' && item.reason !== reason) return false;
  if (state && item.state !== state) return false;
  // This compares with the catalogue's labels as text, so a session that a record gained by hand
  // isn't found here.
  if (text(sessionNo) !== '' && !item.sessions.includes(text(sessionNo))) return false;
  return `${item.name} ${item.sourceId}`.toLowerCase().includes(trimmed(term).toLowerCase());
}

/** A programme-level record without a file; its publication waits for the file and for a class. */
interface DraftPayload {
  readonly kind: string;
  readonly title: string;
  readonly description: '';
  readonly programId: ProgramId;
  readonly classId: '';
  readonly sessionNo: number;
  readonly sourceType: 'upload';
  readonly sourceId: string;
  readonly sourceNote: '';
  readonly pendingFile: true;
}

/**
 * The optional undefined error on the success branch lets callers read error on either branch and
 * narrow the type by it.
 */
type MapDraft =
  | { readonly error: string }
  | { readonly payload: DraftPayload; readonly outsideCatalog: boolean; readonly error?: undefined };

type Mapped = Partial<Pick<QueueItem, 'sourceId' | 'reason' | 'kind' | 'name' | 'sessions'>>;

/**
 * Validates in a fixed order and returns the first failure: source, reason, session number,
 * session in the programme, kind, title. It saves nothing; the caller gets either a message or a
 * complete payload.
 */
export function mapDraft(
  programId: ProgramId,
  item: Mapped | null | undefined,
  sessionNo: unknown,
  givenKind?: string | null,
  givenTitle?: string | null,
): MapDraft {
  if (!item?.sourceId) return { error: 'Thiếu nguồn.' };
  const reason = text(item.reason);
  if (!isMappable(reason))
    return { error: `Nguồn này không gắn thành tệp được: ${nextStep(reason) || reason}` };
  const number = plainNumber(sessionNo);
  if (number === null) return { error: 'Chọn buổi theo lộ trình (số buổi).' };
  // If the programme is unknown or has no plainly numbered sessions, there is nothing to check
  // against and any plain number is accepted.
  const known = filled(programOf(programId)?.s).flatMap((session) => plainNumber(session.no) ?? []);
  if (known.length > 0 && !known.includes(number))
    return { error: `Khóa không có buổi ${number} theo lộ trình.` };
  // An empty given kind falls back to the item's own.
  const kind = givenKind || item.kind;
  if (!kind) return { error: 'Chọn nhóm học liệu.' };
  const title = trimmed(givenTitle || item.name);
  if (!title) return { error: 'Nhập tên học liệu.' };
  const listed = item.sessions ?? [];
  // A session that the programme has but the catalogue doesn't name for this source is allowed and
  // merely flagged: with listed "3" and "5", session 7 sets outsideCatalog. An item without listed
  // sessions never sets it. Titles are cut to 200 characters.
  return {
    payload: {
      kind,
      title: title.slice(0, 200),
      description: '',
      programId,
      classId: '',
      sessionNo: number,
      sourceType: 'upload',
      sourceId: item.sourceId,
      sourceNote: '',
      pendingFile: true,
    },
    outsideCatalog: listed.length > 0 && !listed.includes(String(number)),
  };
}
