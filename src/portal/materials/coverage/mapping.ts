/** Turns a source of the library into a draft at a session, or gives the draft that it already has one more session. */
import { text } from '../../../common/text';
import type { QueueItem } from '../../../rules/coverage/queue';
import { type Bound, onValue } from '../../kit/form';
import type { Portal } from '../../portal';
import { changesIn } from '../stored';
import { listed, recordOf, recordsOf, showsView, tied, type View } from './records';

/**
 * Holds one mapping form in r4Map, from r4StartMap until it is saved. On each call bindings passes
 * it through current, so the form, its texts and its save all work on the source as the queue
 * lists it now. map then checks the draft, writes it through r4Write and opens the resulting
 * record.
 */
interface Mapping {
  readonly item: QueueItem;
  readonly no: string;
  readonly kind: string;
  readonly title: string;
}

interface State {
  readonly r4Map: Mapping | null;
  readonly r4MapFrom: View;
}

export const state: State = { r4Map: null, r4MapFrom: 'prog' };

export const shows = showsView('map');

/**
 * Digits only: 12 and "12" pass, while an empty or lettered session label does not.
 */
const isNumbered = (no: unknown) => /^\d+$/.test(text(no));

export const methods = {
  r4StartMap(this: Portal, item: QueueItem, r4MapFrom: View, sessionNo?: number): void {
    // The session that the caller names wins, then the first one not covered yet, then the first
    // numbered one in the catalogue. With nothing uncovered and sessions "A", "4" and "7", the
    // form starts at 4.
    const no = text(sessionNo ?? item.uncoveredSessions[0] ?? item.sessions.find(isNumbered));
    this.r4Go('map', { r4Map: { item, no, kind: item.kind, title: item.name }, r4MapFrom });
  },
};

async function map(page: Portal, { item, no, kind, title }: Mapping): Promise<void> {
  const draft = globalThis.OER4?.mapDraft(page.state.r4Pid, item, no, kind, title);
  // A refusal is shown as the dialog's notice, before anything is written.
  if (!draft || draft.error !== undefined) return page.r4Refuse(draft?.error ?? 'Thiếu nguồn.');
  const known = globalThis.OEMaterials?.kindOf(draft.payload.kind);
  if (!known) return page.r4Refuse('Chọn nhóm học liệu.');
  // The id of the kind that was found is stored, not the text from the form.
  const wanted = { ...draft.payload, kind: known.id };
  const record = recordOf(page, item.progLinkId);
  const mapped = await page.r4Write(
    (data) => data.mapSourceToSession({ ...wanted, existingId: item.progLinkId }),
    ({ created, sessions }) =>
      created
        ? `Đã tạo bản nháp cấp khóa gắn buổi ${no} — CHƯA có tệp: mở bản ghi, tải tệp từ kho lên rồi mới phát hành.`
        : `Đã gắn thêm buổi ${no} vào bản cấp khóa có sẵn (cùng tệp). Đang gắn: buổi ${listed(sessions)}.`,
    async (data) => {
      // A draft that exists keeps its own kind and title, so only the added session is compared.
      if (record) return page.materialChanges(data, record, tied(record, wanted.sessionNo, true));
      // A colleague's draft of the source would get the session, and nothing of what is typed here.
      const made = (await data.materialsBySource([item.sourceId])).find(
        ({ programId, classId, archived }) => programId === wanted.programId && !classId && !archived,
      );
      // Only a live programme-level draft of the same programme counts, not a class copy. With
      // none found there is nothing to compare, and the list of changes is empty.
      return made ? changesIn(page, made, { ...wanted, id: made.id }) : [];
    },
  );
  // Null means a failure or that the user has moved on, so the view stays as it is. The true keeps
  // the outcome notice, which r4Go would otherwise clear.
  if (mapped) page.r4OpenMat(mapped.id, true);
}

function aboutOf({ reasonLabel, sessions, links }: QueueItem): string {
  const linked = links.map(
    (link) => `${link.classId ? `lớp ${link.classId}` : 'cấp khóa'} ${listed(link.sessions) || '—'}`,
  );
  const parts = [reasonLabel, `mục lục: buổi ${listed(sessions)}`];
  return [...parts, ...(linked.length > 0 ? [`đã gắn: ${linked.join(' · ')}`] : [])].join(' · ');
}

/**
 * The source as it stands now: a colleague, or a try whose answer was lost, may have made its draft. That keeps its own
 * kind and title.
 */
function current(page: Portal, { item: chosen, ...typed }: Mapping): Mapping {
  // No filter is passed, so the source is found even when the queue tab's filter hides it. If it
  // is not listed, the item chosen at the start serves.
  const items = globalThis.OER4?.queueFor(page.state.r4Pid, recordsOf(page)) ?? [];
  const item = items.find(({ sourceId }) => sourceId === chosen.sourceId) ?? chosen;
  const draft = recordOf(page, item.progLinkId);
  // The draft's kind and title are spread after the typed ones and replace them; the session
  // number stays as typed.
  return { ...typed, ...(draft && { kind: text(draft.kind), title: page.matTitle(draft) }), item };
}

function mappingView(page: Portal, mapping: Mapping) {
  const { item } = mapping;
  // A change stores the whole refreshed mapping with one field replaced, so the newer item goes
  // into the state too.
  const field = (name: 'no' | 'kind' | 'title'): Bound => ({
    value: mapping[name],
    change: onValue((value) => page.setState({ r4Map: { ...mapping, [name]: value } })),
  });
  // Sessions without a plain number are not offered as targets.
  const sessions = globalThis.OER4?.programOf(page.state.r4Pid)?.s.filter(({ no }) => isNumbered(no)) ?? [];
  return {
    name: item.name,
    about: aboutOf(item),
    advice: `${item.nextStep} ${item.sharedNote}`,
    no: field('no'),
    sessions: sessions.map(({ no, unit }) => ({
      no,
      label:
        `Buổi ${no}${unit ? ` · ${unit.slice(0, 40)}` : ''}` +
        (item.sessions.includes(text(no)) ? ' (mục lục ghi nguồn này)' : ''),
    })),
    isOutside: mapping.no !== '' && !item.sessions.includes(mapping.no),
    kind: field('kind'),
    kinds: (globalThis.OEMaterials?.KINDS ?? []).filter(({ id }) => id !== 'progressReport'),
    title: field('title'),
    hasDraft: item.progLinkId !== '',
    hint: item.progLinkId
      ? 'Nguồn đã có bản cấp khóa — lưu sẽ gắn thêm buổi cho bản đó (cùng tệp), không tạo bản mới, giữ các buổi đang gắn.'
      : 'Lưu tạo bản nháp cấp khóa CHƯA có tệp. Học viên chưa thấy; phát hành bị chặn tới khi tải tệp lên và gắn lớp. Bấm lặp không tạo bản thứ hai.',
    label: item.progLinkId ? 'Gắn thêm buổi' : 'Lưu bản nháp gắn buổi',
    busy: page.state.r4Write,
    save: () => map(page, mapping),
  };
}

export function bindings(page: Portal) {
  const { r4Map } = page.state;
  return { sourceMapping: r4Map && mappingView(page, current(page, r4Map)) };
}
