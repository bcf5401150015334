/** One session of the programme: the records that show at it, and the sources that the catalogue names for it. */
import type { QueueItem } from '../../../rules/coverage/queue';
import { onValue, openBeforeChoosing, write } from '../../kit/form';
import type { Portal } from '../../portal';
import {
  kindOf,
  listed,
  type MaterialRow,
  recordOf,
  recordsOf,
  scopeOf,
  sessionsOf,
  showsView,
  stateOf,
  tie,
} from './records';

export const shows = showsView('sess');

const MOST_CANDIDATES = 300;

/**
 * Reads `r4No` once, before the write starts, so the message names the session that was asked for
 * even if the dialog has moved on when the answer arrives. The sessions it lists come from the
 * answer.
 */
function link(page: Portal, record: MaterialRow, remark = ''): void {
  const { r4No } = page.state;
  tie(
    page,
    record,
    r4No,
    true,
    ({ sessions }) =>
      `Đã gắn “${page.matTitle(record)}” vào buổi ${r4No}${remark}. Đang gắn: buổi ${listed(sessions)}.`,
  );
}

/**
 * The answer's remaining sessions pick the ending: a record at 3 and 5 that is taken off 3 reports
 * 5, while an empty list says that the record itself is kept.
 */
function unlink(page: Portal, record: MaterialRow): void {
  const { r4No } = page.state;
  tie(
    page,
    record,
    r4No,
    false,
    ({ sessions }) =>
      `Đã gỡ “${page.matTitle(record)}” khỏi buổi ${r4No}. ` +
      (sessions.length > 0
        ? `Vẫn gắn buổi ${listed(sessions)}.`
        : 'Tài liệu giữ nguyên, hiện không gắn buổi nào.'),
  );
}

/** How far the source has come at this session, and the one step that takes it further. */
function standingOf(page: Portal, item: QueueItem) {
  const { r4No } = page.state;
  // The first match wins, from done to not started: linked here, a programme record that can be
  // linked, a source that cannot be mapped, a source that can. Links to class A1 and to the
  // programme read "Lớp A1, Cấp khóa".
  const here = item.links.filter(({ sessions }) => sessions.includes(r4No));
  if (here.length > 0) return { standing: `Đã gắn buổi này (${listed(here.map(scopeOf))})`, step: null };
  // Undefined also while the records are unread or when the record is archived, and the source is
  // then treated as having none.
  const record = recordOf(page, item.progLinkId);
  if (record)
    return {
      standing: `Có bản cấp khóa (${sessionsOf(record).line}) — chưa gắn buổi này`,
      step: {
        label: 'Gắn bản cấp khóa vào buổi này',
        take: () => link(page, record, ' (cùng bản ghi, cùng tệp)'),
      },
    };
  if (!item.canMap) return { standing: `${item.reasonLabel} — ${item.nextStep}`, step: null };
  return {
    standing: 'Chưa có bản ghi web',
    step: { label: 'Gắn vào buổi này…', take: () => page.r4StartMap(item, 'sess', r4No) },
  };
}

function sessionView(page: Portal, records: readonly MaterialRow[]) {
  const rules = globalThis.OER4;
  const { r4Pid, r4No, r4Write: busy } = page.state;
  // The catalogue's number is converted before the strict comparison, so "7" matches session 7.
  // Without a match the title carries no unit.
  const unit = rules?.programOf(r4Pid)?.s.find(({ no }) => Number(no) === r4No)?.unit;
  // Goes by `sessionsOf`, so a record that is here only through the catalogue counts as linked and
  // is not offered as a candidate.
  const isHere = (record: MaterialRow) => sessionsOf(record).numbers.includes(r4No);
  const linked = records.filter(isHere);
  // The cut comes after the filter, so class records and those already here take up none of the
  // 300 places.
  const candidates = records.filter((record) => !record.classId && !isHere(record)).slice(0, MOST_CANDIDATES);
  const sources = rules?.queueFor(r4Pid, records, { sessionNo: r4No }) ?? [];
  return {
    title: `Buổi ${r4No}${unit ? ` · ${unit}` : ''}`,
    busy,
    hasLinked: linked.length > 0,
    linked: linked.map((record) => ({
      ...stateOf(record),
      id: record.id,
      title: page.matTitle(record),
      about: `${kindOf(record.kind)} · ${scopeOf(record)} · ${sessionsOf(record).line}`,
      open: () => page.r4OpenMat(record.id),
      unlink: () => unlink(page, record),
    })),
    add: () => page.openMaterialForm({ programId: r4Pid, sessionNo: r4No, kind: 'slide' }),
    hasCandidates: candidates.length > 0,
    candidates: candidates.map((record) => ({
      id: record.id,
      label: `${page.matTitle(record)} — ${kindOf(record.kind)} · ${sessionsOf(record).line}`,
    })),
    choose: onValue((id) => {
      // Emptied before the lookup, so the field does not go on holding a choice that has been
      // acted on. An id outside the candidates then links nothing.
      write('oe-r4-attach', '');
      const chosen = candidates.find((record) => record.id === id);
      if (chosen) link(page, chosen);
    }),
    openBeforeChoosing,
    hasSources: sources.length > 0,
    sources: sources.map((item) => ({
      ...standingOf(page, item),
      id: item.sourceId,
      name: item.name,
      about: `${kindOf(item.kind)} · ${item.reasonLabel}${item.shared ? ` · mục lục dùng ở buổi ${listed(item.sessions)}` : ''}`,
    })),
  };
}

export function bindings(page: Portal) {
  const records = recordsOf(page);
  // Stays null until the records are read, which keeps "not read yet" apart from a session with
  // nothing linked.
  return { coverageSession: records && sessionView(page, records) };
}
