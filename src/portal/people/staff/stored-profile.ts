import type { DataOperations } from '../../../provider/contract';
import type { StaffProfile, User } from '../../../records';

export type Profile = Partial<StaffProfile>;

/** Offline, somebody without a profile is answered with their account. Every profile has a staff code. */
export async function readProfile(data: DataOperations, uid: User['uid']): Promise<Profile | null> {
  const found = await data.getStaffProfile(uid);
  return found?.staffCode ? found : null;
}

export function windowsOf({ availability = [] }: Profile): string {
  return availability.map((window) => globalThis.OECatalog?.availLabel(window)).join('; ');
}
