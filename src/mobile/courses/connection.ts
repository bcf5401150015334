/** What the builder and the library stand on. Each is found at the moment of use: the scripts load in any order. */

import { isStaffRole } from '../../common/centre/staff-role';
import { fields } from '../../common/record';
import type { SharedDemo } from '../../provider/shared-demo/interface';
import type { PhoneRuntime } from '../../runtime/phone';

export function shared(): SharedDemo {
  if (!globalThis.QuiloSharedDemo) throw new Error('Không kết nối được demo chung.');
  return globalThis.QuiloSharedDemo;
}

export function media(): QuiloCourseMedia {
  if (!globalThis.QuiloCourseMedia) {
    throw new Error('Chưa tải được phần học liệu. Kiểm tra kết nối rồi thử lại.');
  }
  return globalThis.QuiloCourseMedia;
}

export function runtime(): PhoneRuntime {
  const navigation: unknown = globalThis.QuiloNavigation;
  if (!isPhoneRuntime(navigation)) throw new Error('Chưa mở được ứng dụng');
  return navigation;
}

/** The portal page keeps its own navigation under the same name. */
function isPhoneRuntime(value: unknown): value is PhoneRuntime {
  return typeof fields(value).markDraft === 'function';
}

/** Who works with the courses; empty for anybody but a teacher or an administrator. */
export function staffIdentity(): string {
  const user = globalThis.OEAuth?.state.user;
  return isStaffRole(user?.role) ? `${user.uid}|${user.role}` : '';
}

export function isAdmin(): boolean {
  return globalThis.OEAuth?.state.user?.role === 'admin';
}
