/** How a write reaches the server: once, whatever the connection does, and over nobody's unseen change. */
import { unconfirmed } from '../../common/outcome';
import { fields } from '../../common/record';
import { text } from '../../common/text';
import { changedRecords } from './changes';
import { type Connection, LostAnswer, SharedFailure } from './connection';
import { isAboutOneOf, recordsOn } from './older-server';
import { isEditing } from './open-form';
import type { Operation, StateOperation, Written } from './protocol';
import type { Attempt, Content } from './unsettled';

const pausesMs = [500, 1500, 4000];
/** A request may hang until its own limit. Nobody waits at a button for several of those. */
const patienceMs = 30_000;

/** Asks again after a lost answer, as long as the session lasts. For requests that may arrive twice. */
export async function persist<Reply>(
  connection: Connection,
  ask: () => Promise<Reply>,
  attempt?: Attempt,
): Promise<Reply> {
  const { sessionEpoch } = connection;
  const since = Date.now();
  const [...pauses] = pausesMs;
  for (;;) {
    try {
      return await ask();
    } catch (error) {
      if (!(error instanceof LostAnswer)) throw error;
      if (attempt) attempt.isLost = true;
      const pauseMs = pauses.shift();
      if (pauseMs === undefined || Date.now() - since > patienceMs) throw error;
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
      if (connection.sessionEpoch !== sessionEpoch) throw error;
    }
  }
}

/** For what goes ahead of a write, or follows its refusal: a lost answer there leaves no doubt. */
export function surelyNotStored(error: unknown): never {
  throw error instanceof LostAnswer ? new Error(error.message, { cause: error }) : error;
}

/** Sends what changes something on the server, under an id that lasts until the phone knows how it went. */
export async function once<Reply>(
  connection: Connection,
  content: Content,
  send: (operation: Operation, attempt: Attempt) => Promise<Reply>,
): Promise<Reply> {
  const { unsettled } = connection;
  const attempt = unsettled.begin(content);
  const { opId, isLost, uploadId } = attempt;
  // A file that has arrived is stored, so that a corrected title does not send it again.
  const recalled = (connection.recalls && isLost && !uploadId) || undefined;
  try {
    const reply = await send({ opId, recalled }, attempt);
    unsettled.stored(attempt);
    return reply;
  } catch (error) {
    if (error instanceof LostAnswer) throw unconfirmed(error);
    unsettled.refused(attempt);
    throw error;
  }
}

export interface StateWrite<Result> extends Content {
  readonly args: unknown;
  send(operation: StateOperation, attempt: Attempt): Promise<Written<Result>>;
  readonly busy: string;
  readonly changed: string;
}

/** Of a data operation. */
export const refusals = {
  busy: 'Đang đồng bộ thao tác trước. Vui lòng chờ.',
  changed: 'Tài khoản đã thay đổi. Mở lại dữ liệu để kiểm tra kết quả.',
};

/** One at a time. */
export async function write<Result>(connection: Connection, given: StateWrite<Result>): Promise<Result> {
  if (connection.writing) throw new Error(given.busy);
  connection.writing = true;
  const sameSession = connection.guard(given.changed);
  try {
    const { state, result } = await once(connection, given, (operation, attempt) =>
      overNewest(connection, given, operation, attempt),
    );
    sameSession();
    connection.apply(state, { notify: false });
    connection.sync.notify();
    return result;
  } catch (error) {
    const { code } = fields(error);
    if (code === 'unconfirmed') sameSession();
    // A form tells of it by itself. A button beside a row is pressed again, and its row must show what has changed.
    if (code === 'shared-conflict' && !isEditing()) connection.sync.notify();
    throw error;
  } finally {
    connection.writing = false;
  }
}

const mostRefusals = 5;

/** After a refusal the newest records come in, under a form that stays as it was typed. */
async function overNewest<Result>(
  connection: Connection,
  { args, send }: StateWrite<Result>,
  operation: Operation,
  attempt: Attempt,
): Promise<Written<Result>> {
  let revision = connection.shownRevision ?? connection.revision;
  for (let refusals = 1; ; refusals += 1) {
    try {
      return await send({ ...operation, revision }, attempt);
    } catch (error) {
      if (!(error instanceof SharedFailure) || error.code !== 'shared-conflict') throw error;
      // An older server refuses the copy of a stored write too.
      if (!error.conflicts && attempt.isLost) throw new LostAnswer(error.message, { cause: error });
      const before = recordsOn(connection.sync);
      await persist(connection, () => connection.catchUp()).catch(surelyNotStored);
      const changed = changedRecords(before, recordsOn(connection.sync));
      const uid = text(connection.provider.state.user?.uid);
      if (error.conflicts || refusals === mostRefusals || isAboutOneOf(changed, args, uid)) {
        error.message =
          'Demo vừa được thay đổi trên thiết bị khác. Giữ nội dung đang nhập, kiểm tra rồi bấm lưu lại; chưa ghi thao tác này.';
        throw error;
      }
      revision = connection.revision;
    }
  }
}
