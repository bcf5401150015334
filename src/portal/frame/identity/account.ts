import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { Role } from '../../../records';
import { reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';

/** Whether the user has asked to be signed out. */
export const fields = { _isSigningOut: false };

export const methods = {
  roleLabelOf(role: unknown): string {
    return entryOf(globalThis.OEAuth?.roleLabels, role) ?? text(role);
  },

  /** The first letters of the last two words: in a Vietnamese name the given names. */
  initialsOf(name: unknown): string {
    const words = text(name).trim().split(/\s+/).filter(Boolean).slice(-2);
    return words.map((word) => word.charAt(0).toUpperCase()).join('') || '?';
  },
};

/** Who is signed in, for the header and the pages that stand in for a closed one. */
export function bindings(page: Portal) {
  const { user } = page.liveAuth();
  const signed = page.signedUser();
  return {
    authSigned: Boolean(signed),
    authAnon: !signed,
    authName: signed?.name ?? '',
    authEmail: user?.email ?? '',
    authInitials: page.initialsOf(signed?.name),
    authRoleLabel: user?.roleLabel || page.roleLabelOf(user?.role),
    portalLabel: signed ? chipLabel(signed.role) : 'Đăng nhập',
    goPortal: page.goPage(page.homePage()),
    goLogin: page.goPage('login'),
    doLogout: (event?: Event) => {
      event?.preventDefault();
      page.mayLeave(() => signOut(page));
    },
  };
}

function chipLabel(role: Role): string {
  return globalThis.OESiteHost?.portalChip(role) ?? 'Cổng học viên';
}

async function signOut(page: Portal): Promise<void> {
  const provider = globalThis.OEAuth;
  if (!provider?.signOut) return;
  page._isSigningOut = true;
  try {
    await provider.signOut();
  } catch (error) {
    page._isSigningOut = false;
    page.setState({ quyenNotice: reasonOf(error, 'Chưa đăng xuất được. Thử lại giúp mình nhé.') });
    return;
  }
  page.setState({
    ...page.dropPrivilegedLoads(),
    page: 'home',
    authNotice: '',
    authSent: false,
    quyenNotice: '',
  });
}
