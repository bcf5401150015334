/** The role comes from the account's record in `users`, never from its token. */
import type { User as Account } from 'firebase/auth';
import { failureWords, isUnsure } from '../../../common/outcome';
import type { Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Role, User } from '../../../records';
import type { ProviderState, SignedUser } from '../../contract';
import { roleLabels } from '../../roles';
import type { Backend } from '../platform/backend';
import type { Cloud } from './cloud';
import { codeOf, friendlyError, notConnected } from './errors';
import { usualWaitMs } from './readiness';

export const knownRoles: readonly Role[] = ['admin', 'gv', 'hv', 'ph'];
export const isKnownRole = (role: unknown): role is Role => knownRoles.some((known) => known === role);

export function followSignIn(cloud: Cloud, { library, accounts }: Backend): void {
  const { state, files } = cloud;
  let latest = 0;
  library.auth.onAuthStateChanged(accounts, async (account) => {
    const change = ++latest;
    const uid = account?.uid ?? '';
    const isAnother = uid !== files.openBlobUid;
    cloud.beginVisit(uid);
    if (isAnother) {
      files.dropOpenBlobs();
      files.openBlobUid = uid;
    }
    if (!account) return state.set({ status: 'anon', user: null });
    if (isAnother) state.set({ status: 'loading', user: null, error: '' });
    const standing = await readStanding(cloud, account);
    if (change !== latest) return;
    state.set(standing);
    if (standing.status !== 'signed') awaitUse(cloud, account);
  });
}

/**
 * The office gives a role or unlocks an account while its page is open, and nobody would think of a reload. Whoever is at
 * work keeps the role of the sign-in: a new one would close what they are typing in.
 */
function awaitUse(cloud: Cloud, account: Account): void {
  const stop = cloud
    .database()
    .users.doc(account.uid)
    .watch((record) => {
      const standing = standingOf(account, record);
      if (standing.status === cloud.state.current.status) return;
      if (standing.status === 'signed') stop();
      cloud.state.set(standing);
    });
}

async function readStanding(cloud: Cloud, account: Account): Promise<Partial<ProviderState>> {
  try {
    return standingOf(account, await cloud.database().users.doc(account.uid).fields());
  } catch (error) {
    // Nobody has been refused while the record could not be read.
    const status = isUnsure(error) ? 'error' : 'norole';
    const words = failureWords(error) || friendlyError(codeOf(error));
    return { status, user: userOf(account, { role: null }), error: words };
  }
}

function standingOf(account: Account, record: Partial<User> | null): Partial<ProviderState> {
  if (!record) return { status: 'norole', user: userOf(account, { name: account.displayName, role: null }) };
  const { name, role } = record;
  if (record.active === false || record.authDisabled === true) {
    return { status: 'blocked', user: userOf(account, { name, role }) };
  }
  if (!isKnownRole(role)) {
    const error = role
      ? `Tài khoản mang vai trò cũ (${role}) — chưa được gán lại thành admin/gv/hv/ph. Quản trị cần gán tay, hệ thống không tự nâng quyền.`
      : 'Tài khoản chưa được cấp vai trò.';
    return { status: 'norole', user: userOf(account, { name, role: role || null }), error };
  }
  const user = userOf(account, {
    name,
    role,
    roleLabel: roleLabels[role],
    classes: record.classes ?? [],
    programIds: record.programIds ?? [],
    selectedStudentUid: record.selectedStudentUid || null,
  });
  return { status: 'signed', user, error: '' };
}

/** Only a `signed` user is sure to have one of the four roles: pages look at the status first. */
function userOf(account: Account, known: Unread): SignedUser;
function userOf({ uid, email }: Account, known: Unread): object {
  return { uid, email: text(email), ...known, name: text(known.name) || text(email) };
}

export function signInOperations(cloud: Cloud, start: () => Promise<void>) {
  const { state, files } = cloud;
  /** A start that failed for want of a line would else refuse every press until the page is loaded again. */
  const starting = async () => {
    const { started } = cloud;
    await started;
    // Several presses may have waited for the same start.
    if (!cloud.backend && cloud.started === started) void start();
    await cloud.started;
  };
  /** On a line that hangs the client neither comes nor fails. */
  const hasStarted = () =>
    Promise.race([starting(), new Promise((resolve) => setTimeout(resolve, usualWaitMs))]);
  return {
    async signIn(email: string, password: string) {
      await hasStarted();
      const standingError = state.current.error;
      state.set({ error: '' });
      const { backend } = cloud;
      if (!backend || !state.isBound) {
        const error = standingError || 'Chưa nối Firebase. Không đăng nhập được.';
        state.set({ error });
        throw new Error(error);
      }
      try {
        return await backend.library.auth.signInWithEmailAndPassword(
          backend.accounts,
          trimmed(email),
          password,
        );
      } catch (error) {
        state.set({ error: friendlyError(codeOf(error)) });
        throw error;
      }
    },

    async signOut() {
      files.dropOpenBlobs();
      files.openBlobUid = '';
      const { backend } = cloud;
      if (backend) await backend.library.auth.signOut(backend.accounts);
      else state.set({ status: 'anon', user: null, error: '' });
    },

    async resetPassword(email: string) {
      await hasStarted();
      const { backend } = cloud;
      if (state.current.mode === 'emulator')
        throw new Error('Emulator local không gửi email đặt lại mật khẩu.');
      if (!backend) throw new Error(notConnected);
      await backend.library.auth.sendPasswordResetEmail(backend.accounts, trimmed(email));
    },
  };
}
