/** When a teacher has said that they take classes. The timetable's dialogs only warn of it: the office decides. */
import type { User } from '../../../records';
import { perActor } from '../../kit/actor';
import { type Asked, claim } from '../../kit/asking';
import { load } from '../../kit/load';
import type { Portal } from '../../portal';
import { type Profile, readProfile, windowsOf } from './stored-profile';

type Uid = User['uid'];
type Held = Profile | null | 'loading' | 'err';

const cache = perActor((_, isTheirs) => ({
  profiles: new Map<Uid, Held>(),
  asked: new Map() as Asked,
  isTheirs,
}));

export const methods = {
  /** Bindings may call it: the page is drawn again when the profile has come. */
  staffProfCached(this: Portal, uid: Uid): Held | undefined {
    const { profiles, asked, isTheirs } = cache(this);
    if (this.isAdminNow() && claim(this, [uid], {}, asked).length > 0) {
      const hold = (held: Held) => {
        profiles.set(uid, held);
        this.forceUpdate();
      };
      if (!profiles.has(uid)) profiles.set(uid, 'loading');
      load(isTheirs, (data) => readProfile(data, uid), { done: hold, failed: () => hold('err') });
    }
    return profiles.get(uid);
  },

  forgetStaffProfile(this: Portal, uid: Uid): void {
    const { profiles, asked } = cache(this);
    profiles.delete(uid);
    asked.delete(uid);
  },

  /** The warning for a teacher on these dates from `start` to `end` (HH:MM); empty when there is none. */
  availNote(this: Portal, uid: Uid, dates: readonly string[], start: string, end: string): string {
    const rules = globalThis.OECatalog;
    const days = dates.filter(Boolean);
    const [from = null, until = null] = [start, end].map((clock) => rules?.toMin?.(clock));
    if (!rules || !uid || days.length === 0 || from === null || until === null) return '';
    const profile = this.staffProfCached(uid);
    if (profile === undefined || profile === 'loading') return 'Đang đọc khoảng nhận lớp của giáo viên…';
    if (profile === 'err')
      return 'Chưa đọc được hồ sơ nhân sự — chưa biết khoảng nhận lớp (không phải “trong khoảng”).';
    if (!profile?.availability?.length) return 'Giáo viên chưa khai báo khoảng nhận lớp.';
    const outside = days.filter(
      (day) => rules.availabilityOf(profile, day, from, until) === 'outside',
    ).length;
    if (outside === 0) return '';
    const which = days.length > 1 ? `${outside}/${days.length} ngày` : 'Buổi này';
    return `${which} ngoài khoảng nhận lớp đã khai báo (${windowsOf(profile)}) — chỉ cảnh báo, học vụ quyết định.`;
  },
};
