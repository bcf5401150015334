/**
 * The page may change hands, class, child or lesson while a list or a file is on its way. Each request takes a ticket
 * from the page's counters; an answer whose ticket is no longer current changes nothing.
 */
import { generation, nextGeneration } from '../../../common/generation';
import { entryOf, fields } from '../../../common/record';
import { text } from '../../../common/text';

/** The page object, with the counters that this module keeps on it. They only rise. */
export interface Host {
  readonly state: object;
  setState(patch: object): void;
  /** Rises when what the pending answers were asked for changes. */
  _matEpoch?: number;
  _matListGen?: number;
  _staffSessGen?: number;
  /** Rises when any class is lost. */
  _matListRevoke?: number;
  _matRevokeGen?: Record<string, number>;
  /** Classes that the user may no longer see. */
  _matLostClasses?: Record<string, 1>;
  _matOpenGenBy?: Record<string, number>;
}

interface Asker {
  readonly uid: string;
  readonly role: string;
}

export interface ContextTicket extends Asker {
  readonly epoch: number;
}

/** The beginnings of a ticket: when it was taken and by whom. */
export function contextNow(host: Host): ContextTicket {
  const { uid, role } = actorNow();
  return { epoch: generation(host._matEpoch), uid, role };
}

export function sameContext(host: Host, ticket: ContextTicket): boolean {
  const { uid, role, status } = actorNow();
  const sameActor = status === 'signed' && uid === ticket.uid && role === ticket.role;
  return sameActor && ticket.epoch === generation(host._matEpoch);
}

function actorNow(): Asker & { readonly status: string } {
  const state = globalThis.OEAuth?.state;
  return { uid: text(state?.user?.uid), role: text(state?.user?.role), status: text(state?.status) };
}

/** What the page shows now. */
interface View {
  readonly child: string;
  readonly learnerClass: string;
  readonly teacherClass: string;
  readonly page: string;
  readonly lesson: string;
}

export function viewOf(host: Host): View {
  const { phChild, lmsClassId, gvClass, page, lmsSession } = fields(host.state);
  return {
    child: text(phChild),
    learnerClass: text(lmsClassId),
    teacherClass: text(gvClass),
    page: text(page),
    lesson: text(lmsSession),
  };
}

/** Drops every list, file and session content that is still on its way. */
export function invalidate(host: Host): number {
  host._matListGen = nextGeneration(host._matListGen);
  host._staffSessGen = nextGeneration(host._staffSessGen);
  host._matEpoch = nextGeneration(host._matEpoch);
  return host._matEpoch;
}

export function isLost(host: Host, classId: unknown): boolean {
  return Boolean(entryOf(host._matLostClasses, text(classId)));
}

/** Rises each time the class is lost, so that what was asked before stays dropped when the class comes back. */
export function lossesOf(host: Host, classId: string): number {
  return generation(host._matRevokeGen?.[classId]);
}

export function markLost(host: Host, classId: string): void {
  if (!classId) return;
  host._matRevokeGen = { ...host._matRevokeGen, [classId]: lossesOf(host, classId) + 1 };
  host._matListRevoke = nextGeneration(host._matListRevoke);
  host._matLostClasses = { ...host._matLostClasses, [classId]: 1 };
}
