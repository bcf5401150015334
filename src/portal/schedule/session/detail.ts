/*
 * Shows one session in a dialog, with its facts, make-up link, history and the actions open to the
 * viewer's role. `moChiTietBuoi` and the link to a related session both go through `show`, which
 * puts the session in `schedPick`; `bindings` then derives the whole dialog from that and the
 * loaded lists. The history and the reason of cancelling are read apart, for an admin, and the
 * dialog stands without them.
 */
import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { classIdOf } from '../../frame/rights/class-rows';
import { keyedLoad } from '../../kit/keyed-load';
import { begin, load } from '../../kit/load';
import type { Dialogs, Portal } from '../../portal';
import { sessionTime } from '../draft';
import { historyLine } from './history';

/**
 * `show` raises this and a linked read begins with it, so a read begun for an earlier session no
 * longer holds the latest number.
 */
export const fields = { _sessLinkedReq: 0 };

export const dialogs: Dialogs<'sessionView'> = {
  sessionView: {
    title: 'Chi tiết buổi học',
    lead: (page) => globalThis.OEScheduleOps?.sessionViewLead(page.myRole()) ?? '',
    size: 'm',
    kicker: 'Lịch học',
    tone: 'info',
  },
};

/** The history and the reason of cancelling. Without them the dialog still tells all that others see. */
const privatePart = keyedLoad({
  ask: (data, sessionId: Session['id']) => data.sessionPrivateMeta(sessionId),
  failure: () => '',
});

export const methods = {
  /** Opens the details of a session, on any page. */
  moChiTietBuoi(this: Portal, session: Row<Session>, openerId?: string): void {
    show(this, session);
    this.openModal('sessionView', undefined, openerId);
    // Must come after `show`, whose `forget` drops the answer kept for the session shown before.
    if (this.isAdminNow()) privatePart(this).want(session.id);
  },
};

function show(page: Portal, schedPick: Row<Session>): void {
  page._sessLinkedReq += 1;
  privatePart(page).forget();
  page.setState({ schedPick, schedNotice: null });
  page.resolveStaffNames([schedPick]);
  page.ensureClasses([schedPick.classId]);
}

const loadedSession = (page: Portal, id: string | undefined) =>
  filled(page.state.fbSessions).find((session) => session.id === id);

async function showLinked(page: Portal, id: Session['id']): Promise<void> {
  // A session already in the loaded list is shown at once, without a request.
  const loaded = loadedSession(page, id);
  if (loaded) return show(page, loaded);
  await load(
    begin(page, '_sessLinkedReq'),
    (data) => data.recordSession(id).catch(() => data.sessionById(id)),
    {
      done(found) {
        const session = found && globalThis.OEScheduleOps?.mapPublicSession(page.myRole(), found);
        // The dialog may have been closed while the read ran; `schedPick` is then left alone.
        if (session && shows(page)) show(page, session);
      },
    },
  );
}

/** What the session teaches, and how it is tied to a missed session or a make-up. */
function makeupFacts(page: Portal, { contentSessionNo, makeupOf, makeupBy, status }: Row<Session>) {
  const lineOf = (id: string) => {
    // Undefined for a session that is not in the loaded list, which is why both callers have a
    // wording without time and place.
    const other = loadedSession(page, id);
    return other && dotted(sessionTime(other), page.placeShort(other));
  };
  const facts = [];
  if (contentSessionNo)
    facts.push({ key: 'no', label: 'Nội dung', value: `Buổi ${contentSessionNo} theo lộ trình` });
  // `makeupOf` is tested first, so a make-up that was itself cancelled is told as a make-up and
  // not as a session still to be made up.
  if (makeupOf) {
    const missed = lineOf(makeupOf);
    const value = missed ? `buổi nghỉ ${missed}` : 'buổi đã nghỉ (ngoài khoảng đang xem)';
    facts.push({ key: 'of', label: 'Học bù cho', value });
  } else if (status === 'cancelled') {
    const value = makeupBy ? (lineOf(makeupBy) ?? 'đã tạo (ngoài khoảng đang xem)') : 'Chưa bù';
    facts.push({ key: 'by', label: 'Buổi bù', value });
  }
  return facts;
}

function detailOf(page: Portal, session: Row<Session>) {
  const role = page.myRole();
  const isAdmin = role === 'admin';
  const isHeld = session.status !== 'cancelled';
  // With A1 as the teacher's only class, their own session in B1 offers the substitute form, while
  // a colleague's session in A1 offers the lesson's record.
  const isOwnSession = role === 'gv' && session.staffUid === page.signedUser()?.uid;
  const isOwnClass =
    role === 'gv' && filled(page.state.fbClasses).some((cls) => classIdOf(cls) === session.classId);
  // Empty when neither link is set: no link is shown then, and a cancelled session may be made up.
  // When both are set, `makeupOf` wins here and in the label below.
  const linkedId = text(session.makeupOf || session.makeupBy);
  const meta = privatePart(page).answer;
  const history = filled(meta?.history).map(historyLine);
  const makeup = makeupFacts(page, session);
  return {
    facts:
      globalThis.OEScheduleOps?.sessionFactRows(
        role,
        { ...session, cancelReason: meta?.cancelReason },
        page.staffNameOf(session.staffUid),
        page.classOf(session.classId)?.staffUids,
      ) ?? [],
    makeup,
    hasMakeup: makeup.length > 0,
    history,
    hasHistory: history.length > 0,
    canEdit: isAdmin && isHeld,
    edit: () => page.openSessionEdit(session),
    cancel: () => page.openSessionCancel(),
    linked: linkedId && (session.makeupOf ? 'Xem buổi đã nghỉ' : 'Xem buổi bù'),
    showLinked: () => showLinked(page, linkedId),
    canMakeUp: isAdmin && !isHeld && !linkedId,
    makeUp: () => page.mkOpen(session),
    // The lesson's page belongs to the class's own teachers: a substitute has a form instead.
    canRecord: (isAdmin || isOwnClass) && isHeld && Boolean(session.contentSessionNo),
    recordLabel: session.makeupOf ? 'Ghi nhận buổi bù' : 'Ghi nhận buổi này',
    record: () => page.openRecordFromSched(session),
    canSubstitute: isHeld && isOwnSession && !isOwnClass,
    substitute: () => page.openSubRecord(session),
  };
}

export const shows = (page: Portal): boolean => page.state.modal === 'sessionView';

export function bindings(page: Portal) {
  const { schedPick } = page.state;
  return { sessionDetail: schedPick && detailOf(page, schedPick) };
}
