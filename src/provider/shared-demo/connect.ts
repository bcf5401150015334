/*
 * Puts the shared server behind a provider that already exists and hands back the object through
 * which screens reach it. One `Connection` holds the token, revision and status that all the
 * pieces share. The account functions and data operations are replaced in place, then the saved
 * session is restored while requests wait on `readiness`. A timer and the browser's `online` event
 * keep pulling records, and course and notification calls go through `ask`.
 */
import { text } from '../../common/text';
import type { DemoSync, Provider } from '../contract';
import { restoreSession, sharedAccounts } from './accounts';
import { Connection } from './connection';
import { courseFile, courseFileInfoSet, uploadedFile } from './downloads';
import type { SharedDemo } from './interface';
import { shareOperations } from './operations';
import { statuses } from './status';
import { uploadCourseSource, writeFromLibrary } from './uploads';
import { once, persist } from './writes';

const pullEveryMs = 8000;

/** Turns the phone's provider, in place, into a client of the server at `endpoint`. */
export function connect(endpoint: string, provider: Provider, sync: DemoSync): SharedDemo {
  const connection = new Connection(endpoint, provider, sync);
  // Picked up before `Object.assign` below, which may put other functions under the same names.
  const local = { signIn: provider.signIn, signOut: provider.signOut };
  Object.assign(provider, sharedAccounts(connection, local));
  shareOperations(connection);
  sync.refreshFileScope = () => connection.pull({ force: true });
  sync.remoteFile((path, signal) => uploadedFile(connection, path, signal));

  // A failed restore is swallowed because `signedIn` awaits this promise: a rejection would
  // surface in its callers instead of their own sign-in message.
  connection.readiness = restoreSession(connection, local).catch(() => {});

  // `force` skips only the freshness window. A pull still does nothing without a token, during a
  // write or over an open draft.
  const refresh = () => connection.pull({ force: true, notify: true });
  const keepUp = () => {
    // The connection line tells of a failure, and the next turn tries again.
    if (!document.hidden) refresh().catch(() => {});
  };
  setInterval(keepUp, pullEveryMs);
  window.addEventListener('online', keepUp);

  async function ask<Reply>(signedOut: string, path: string, body?: object): Promise<Reply> {
    await connection.signedIn(signedOut);
    // Taken after the wait, so a sign-in that was still under way does not count as a change of
    // account.
    const sameSession = connection.guard();
    const reply = await connection.json<Reply>(path, body);
    sameSession();
    return reply;
  }

  return {
    get status() {
      return connection.status;
    },
    get revision() {
      return connection.revision;
    },
    get expired() {
      return connection.expired;
    },
    refresh,
    shows(revision) {
      connection.shownRevision = revision;
    },
    async catchUp() {
      if (connection.token && !connection.writing) await connection.catchUp();
    },
    recall(repeat) {
      connection.recalls = true;
      return repeat().finally(() => {
        connection.recalls = false;
      });
    },

    courseRequest(query) {
      const search = new URLSearchParams(Object.entries(query).map(([name, value]) => [name, text(value)]));
      return ask('Đăng nhập để xem kho khóa học.', `/course-library?${search}`);
    },
    async coursePlanRequest<Reply>(path: string, payload?: object) {
      const signedOut = 'Đăng nhập để mở khóa học.';
      // A payload makes it a write, known to `once` by its path and JSON. The operation's fields
      // are spread last and win over the payload's.
      const reply = await (payload
        ? once(connection, { name: path, content: JSON.stringify(payload) }, (operation, attempt) =>
            persist(connection, () => ask<Reply>(signedOut, path, { ...payload, ...operation }), attempt),
          )
        : ask<Reply>(signedOut, path));
      // `json` shows a status only when it fails, so success is told here.
      connection.show(statuses.connected);
      return reply;
    },
    notificationRequest: <Reply>(path: string, body?: object) =>
      ask<Reply>('Đăng nhập để xem thông báo.', path, body),

    courseFile: (...given) => courseFile(connection, ...given),
    courseFileInfoSet: (...given) => courseFileInfoSet(connection, ...given),
    uploadCourseSource: (...given) => uploadCourseSource(connection, ...given),
    draftCourseMaterial: <Result>(payload: object) =>
      writeFromLibrary<Result>(connection, '/material-library-draft', payload),
    publishCourseAudioSet: (payload) =>
      writeFromLibrary(connection, '/material-library-publish-set', payload),
  };
}
