/*
 * Turns a waiting item into what the store page shows: a readable title, the session it belongs
 * to, an address to open and the actions open to this user. decorate joins the item with the
 * session map, the sessions catalogue and the caller's materials, each matched by source id.
 * Missing tables or context don't fail; they lead to fewer actions and a different next step.
 */
import { fields, filled, type Loose, list, type Rows } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { isLocalPath } from '../../../common/upload';
import { curriculumTable } from '../../../curriculum-tables';
import type { Material } from '../../../records';
import type { WaitItem } from './queue';
import { nextStepFor, reasonLabel } from './reasons';

interface Action {
  readonly id: 'openMaterial' | 'openSource' | 'openForm';
  readonly label: string;
}

interface DecoratedItem<Row> {
  readonly programId: string;
  readonly sourceId: string;
  readonly reason: string;
  readonly reasonLabel: string;
  readonly title: string;
  readonly sessionNo: number | null;
  readonly sourceHref: string;
  readonly materialId: string;
  readonly material: Row | null;
  readonly canOpenMaterial: boolean;
  readonly canOpenSource: boolean;
  readonly canOpenForm: boolean;
  readonly actions: readonly Action[];
  readonly nextStep: string;
}

export function displayName(item: Loose<WaitItem> | null | undefined): string {
  const name = trimmed(item?.name);
  // A path on somebody's disk is no title, so it gives way to the placeholder, as an empty name
  // does.
  return name && !isLocalPath(name) ? name : 'Mục nguồn chưa đặt tên';
}

/** The one session that all places of a source agree on; 0 when they differ. A range counts as its first session. */
export function certainSessionNo(hits: Rows<{ readonly no?: unknown }>): number {
  const numbers = filled(hits).map(({ no }) => Number.parseInt(text(no), 10));
  // Taking two values from the Set tests for exactly one distinct number: "71-72" and "71" both
  // parse to 71 and agree, while 5 and 6 leave a second value and give 0. Unreadable numbers are
  // dropped before this and cause no disagreement.
  const [only, second] = new Set(numbers.filter((no) => no >= 1));
  return only !== undefined && second === undefined ? only : 0;
}

/** The item as the store page shows it: what it is, and what this user can do about it. */
export function decorate<Row extends Loose<Material>>(
  item: WaitItem,
  context?: { readonly role?: unknown; readonly materials?: Rows<Row> } | null,
): DecoratedItem<Row> {
  const { programId, sourceId, reason } = item;
  const sessionNo = certainSessionNo(placesOf(item));
  // The first material with the same source wins; later ones are ignored.
  const material = filled(context?.materials).find((row) => row.sourceId === sourceId) ?? null;
  // The item's own href comes first, then an address written in its name, and the catalogue last.
  // webAddress returns an empty string when it finds none, which is what moves the search on.
  const sourceHref = webAddress(item.href) || webAddress(item.name) || webAddress(catalogHref(item));
  const canOpenMaterial = material !== null && isOpenable(material);
  const canOpenSource = sourceHref !== '';
  // The form opens on a certain session, so a source whose places disagree, giving 0, gets no form
  // action even for an administrator.
  const canOpenForm = context?.role === 'admin' && programId !== '' && sessionNo > 0;
  const actions: Action[] = [];
  if (canOpenMaterial) actions.push({ id: 'openMaterial', label: 'Mở chi tiết tài liệu' });
  if (canOpenSource) {
    const label = reason === 'wait_webapp' ? 'Mở bài trên web' : 'Mở liên kết nguồn';
    actions.push({ id: 'openSource', label });
  }
  if (canOpenForm) actions.push({ id: 'openForm', label: `Mở form khóa · buổi ${sessionNo}` });
  // The internal 0 for "no certain session" leaves here as null. The next step depends on whether
  // an address was found, so it agrees with the openSource action.
  return {
    programId,
    sourceId,
    reason,
    reasonLabel: reasonLabel(reason),
    title: displayName(item),
    sessionNo: sessionNo || null,
    sourceHref,
    materialId: text(material?.id),
    material,
    canOpenMaterial,
    canOpenSource,
    canOpenForm,
    actions,
    nextStep: nextStepFor(reason, canOpenSource),
  };
}

function isOpenable({ id, storagePath, sourceType, url }: Loose<Material>): boolean {
  // A stored file or an id is enough; an address counts only on a url record.
  return Boolean(id || storagePath || (sourceType === 'url' && url));
}

/** The sessions under which the session map lists the source. */
function placesOf({ programId, sourceId }: WaitItem): { readonly no: unknown }[] {
  const sessions = curriculumTable('OE_SESSION_MAP')?.programs?.[programId]?.sessions ?? {};
  // The map's keys are dropped, and the numbers come from the rows themselves.
  return Object.values(sessions)
    .map(fields)
    .filter(({ items }) => list(items).some((entry) => fields(entry).sourceId === sourceId))
    .map(({ no }) => ({ no }));
}

/** The address that the curriculum itself gives for the source. */
function catalogHref({ programId, sourceId }: WaitItem): string {
  const sessions = curriculumTable('OE_SESSIONS_CATALOG')?.programs?.[programId]?.sessions;
  const materials = filled(sessions).flatMap((session) => filled(session.materials));
  // The first entry for the source decides, even if it has no href.
  return text(materials.find((entry) => entry.sourceId === sourceId)?.href);
}

/** The first https address in a text, without the punctuation of the sentence around it. */
function webAddress(value: string): string {
  // The address ends at whitespace, a quote or an angle bracket. Plain http doesn't match, so such
  // a text gives an empty string.
  const address = /https:\/\/[^\s"'<>]+/i.exec(value)?.[0] ?? '';
  // These marks are stripped from the end only, so dots and commas inside the address stay.
  return address.replace(/[.,);]+$/, '');
}
