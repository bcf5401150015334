/*
 * Lets a parent switch between linked children, and asks for certificates in the name of the
 * chosen one. A choice is checked against the active family links, open files are dropped, the uid
 * is written into the provider's live user object, and only then does the announcer move the epoch
 * and tell the listeners. Certificate reads take the child from that same object.
 */
import { text, trimmed } from '../../common/text';
import type { CertificateQuery, Provider } from '../contract';
import type { Announcer } from './announcer';
import type { Ground } from './ground';

const longestUid = 128;

/** The cloud stores a parent's choice in their record. Here it stays in the page. */
export function childChoice(auth: Provider, { cloud, patched, begin }: Ground, announcer: Announcer) {
  const { dropOpenFiles } = auth;
  return {
    async selectChild(given: unknown): Promise<string> {
      const reading = begin('selectChild');
      const { uid, role } = reading.needActor();
      if (role !== 'ph') reading.refuse('permission-denied', 'Chỉ phụ huynh được chọn hồ sơ con.');
      const child = trimmed(given);
      if (!child || child.length > longestUid)
        reading.refuse('quilo/bad-argument', 'Mã học viên không hợp lệ.');
      if (!announcer.isHeard)
        reading.refuse(
          'quilo/provider-contract',
          'Không thể thông báo thay đổi hồ sơ cho giao diện hiện tại.',
        );
      // The signature covers the selected child and the epoch too, so of two overlapping choices
      // the first to finish makes the other stale.
      const parentNow = () => {
        reading.assertActor();
        const { user } = auth.state;
        return user?.role === 'ph' && user.uid === uid
          ? user
          : reading.refuse('quilo/stale-actor', 'Phiên phụ huynh đã thay đổi.');
      };

      const links = await reading.guardActor(patched.myFamilyLinks());
      const isLinked = links.some(
        (link) => text(link.parentUid) === uid && text(link.studentUid) === child && link.status === 'active',
      );
      if (!isLinked)
        reading.refuse('permission-denied', 'Hồ sơ này không có liên kết gia đình đang hoạt động.');
      // The same child again drops no files and moves no epoch.
      if (parentNow().selectedStudentUid === child) return child;

      if (typeof dropOpenFiles !== 'function')
        reading.refuse('quilo/provider-contract', 'Không thể thu hồi tệp đang mở trước khi đổi hồ sơ con.');
      // The session can change during this wait, so `parentNow` is asked once more before the
      // write. After the write this reading is stale by its own doing, and must not be asserted
      // again.
      await dropOpenFiles.call(auth);
      // Into the cloud provider's own user object, from which its reads take the child.
      Object.assign(parentNow(), { selectedStudentUid: child });
      announcer.childChanged();
      return child;
    },

    /** Asked for nobody, the server would take the child of the parent's record, where this choice never arrives. */
    async listCertificatesPage(query?: CertificateQuery) {
      const reading = begin('listCertificatesPage');
      const { role, selectedStudentUid } = reading.needActor();
      const chosen = role === 'ph' && selectedStudentUid ? { studentUid: selectedStudentUid } : {};
      // The query comes last: a `studentUid` in it replaces the chosen child.
      return reading.guardActor(cloud.listCertificatesPage({ ...chosen, ...query }));
    },
  };
}
