import type { Dialogs, Pages, Portal } from '../../../portal';

const tabs = [
  { key: 'lich', label: 'Lịch học', line: 'Thứ Ba, 18:00 – 19:30 · Phòng 201 · Cô Minh Anh' },
  { key: 'hocvien', label: 'Học viên', line: '12 học viên, 11 em có mặt trong buổi gần nhất' },
  { key: 'phuhuynh', label: 'Phụ huynh', line: 'Chị Đỗ Thanh Hằng · đã đọc báo cáo tháng này' },
];

export const state = { brandTab: 'lich' };

export const pages: Pages = ['brandKit'];

export const dialogs: Dialogs<'brand'> = {
  brand: {
    title: 'Chi tiết buổi học',
    lead: 'Đóng hộp thoại để quay lại danh sách.',
    size: 's',
    kicker: 'Lịch học',
    tone: 'info',
  },
};

/** Samples of the shared parts. Developers open the page on their own machine with `#nhan-dien`. */
export function bindings(page: Portal) {
  const chosen = tabs.findIndex(({ key }) => key === page.state.brandTab);
  const pick = (place: number) => {
    const key = tabs.at(place % tabs.length)?.key ?? 'lich';
    page.setState({ brandTab: key }, () => document.getElementById(tabId(key))?.focus());
  };
  return {
    isBrandKit: true,
    brandTabs: tabs.map(({ key, label }, place) => ({
      key,
      label,
      id: tabId(key),
      isChosen: place === chosen,
      tabIndex: place === chosen ? 0 : -1,
      pick: () => pick(place),
    })),
    brandTabId: tabId(page.state.brandTab),
    brandLine: tabs[chosen]?.line,
    brandKey: (event: KeyboardEvent) => {
      const places: Readonly<Record<string, number>> = {
        ArrowLeft: chosen - 1,
        ArrowRight: chosen + 1,
        Home: 0,
        End: -1,
      };
      const place = places[event.key];
      if (place === undefined) return;
      event.preventDefault();
      pick(place);
    },
    brandDialogOn: page.state.modal === 'brand',
    openBrandDialog: () => page.openModal('brand', undefined, 'oe-brand-open'),
    closeBrandDialog: () => page.closeModal(),
  };
}

const tabId = (key: string) => `oe-brand-tab-${key}`;
