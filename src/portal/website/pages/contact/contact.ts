import type { Pages, Portal } from '../../../portal';
import { SLOTS } from '../../content/campuses';
import { campusToVisit, publicCampuses, publicCounts } from '../../public-items';

/** Where and when the visitor would like to come. */
export const state: { readonly campus: string; readonly slot: string } = { campus: 'cg', slot: '18:00' };

export const pages: Pages = ['contact'];

export function bindings(page: Portal) {
  const { CAMPUSES, CONTACTPAGE } = page.siteView();
  const info = page.siteInfo();
  const { campus: chosen, slot } = page.state;
  const open = publicCampuses(page);
  const openOne = (key: string) => open.find((campus) => campus.key === key);
  const campus = campusToVisit(page, chosen);
  return {
    isContact: true,
    contactPage: CONTACTPAGE,
    contactEyebrow: info.contactEyebrow,
    contactTitle: info.contactHeroTitle ?? 'Liên hệ',
    contactBody: info.contactHeroBody,
    contactChips: [info.hotlineShort, info.zaloLabel, info.hoursLine],
    contactMap: page.sitePicture('contact-map'),
    campusMoreLabel: publicCounts(page).campusLinkLabel,
    contactCampus: campus,
    contactCampuses: CAMPUSES.map(({ key, ...own }) => {
      const { name, city } = { ...own, ...openOne(key) };
      return { key, name, city, isChosen: key === campus.key, pick: () => page.setState({ campus: key }) };
    }),
    visitSlots: SLOTS.map((time) => ({
      key: time,
      isChosen: time === slot,
      pick: () => page.setState({ slot: time }),
    })),
    visitSummary: info.intakeOk
      ? `Đang chọn: ${campus.name} · ${slot}.`
      : `Đang xem: ${campus.name} · ${slot} — form chưa gửi đi.`,
    otherChannels: [
      {
        label: info.hotlineShort,
        title: 'Gọi tổng đài',
        hours: info.hoursLine,
        note: 'Số điện thoại sẽ hiện khi trung tâm xác nhận.',
      },
      {
        label: info.zaloLabel,
        title: 'Nhắn tin nhanh',
        note: 'Tài khoản Zalo sẽ được công bố khi trung tâm xác nhận.',
      },
      {
        label: info.emailLabel,
        title: 'Gửi email',
        note: 'Địa chỉ email sẽ được công bố khi trung tâm xác nhận.',
      },
    ],
  };
}
