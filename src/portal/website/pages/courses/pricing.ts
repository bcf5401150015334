import { twoDigits } from '../../../../common/words';
import type { Pages, Portal } from '../../../portal';
import { publicFee, publicPromos } from '../../public-items';

interface State {
  /** What the shown fee pays for: one level, or all levels of the programme. */
  readonly term: 'course' | 'full';
}

export const state: State = { term: 'course' };

export const pages: Pages = ['pricing'];

export function bindings(page: Portal) {
  const { PRICING, PLANS } = page.siteView();
  const info = page.siteInfo();
  const { term } = page.state;
  const { priceListed = false, promoTitle = '' } = info;
  const lines = (text: string) => globalThis.OESiteContent?.lines(text) ?? [];
  const promos = publicPromos(page);
  return {
    isPricing: true,
    pricing: PRICING,
    pricingKicker: priceListed ? 'Học phí theo chương trình' : 'Học phí chờ xác nhận',
    pricingTitle: priceListed
      ? ['Học phí theo', 'từng chương trình']
      : ['Học phí sẽ công bố', 'khi trung tâm xác nhận'],
    pricingChips: lines(PRICING.heroChips).slice(0, 3),
    pricingPicture: page.sitePicture('price-hero'),
    isTermCourse: term === 'course',
    isTermFull: term === 'full',
    pickTermCourse: () => page.setState({ term: 'course' }),
    pickTermFull: () => page.setState({ term: 'full' }),
    plans: PLANS.map((plan) => ({
      ...plan,
      // In a narrow card the line may break after "3.200.000đ/".
      fee: feeOf(page, plan.key)?.replaceAll('/', '/\u200b'),
      per: perText(priceListed, term),
      open: page.open(plan.key),
    })),
    priceNote: priceListed
      ? info.priceNote
      : 'Mức học phí trên trang này chưa được trung tâm xác nhận nên không niêm yết số.',
    promoTitle,
    promos: promos.length > 0 ? promos : [{ ...noPromo, title: promoTitle }],
    payNotes: lines(PRICING.payNotes)
      .slice(0, 4)
      .map((text, place) => ({ no: twoDigits(place + 1), text })),
    includedLead: info.includedLead,
    included: info.included,
    priceBand: {
      title: priceListed ? 'Cần bảng giá chi tiết theo lộ trình?' : 'Bảng giá công bố khi trung tâm xác nhận',
      body: info.zaloOk
        ? 'Nhắn Zalo của trung tâm để nhận bảng giá chi tiết.'
        : 'Chưa gửi bảng giá qua Zalo khi kênh liên hệ chưa sẵn sàng.',
    },
  };
}

/** Whoever pays for the whole path gets 12 % off, rounded to a thousand đồng. */
function feeOf(page: Portal, programme: string): string | undefined {
  const fee = publicFee(page, programme);
  // The editor takes any words for a fee. Something can be taken off only where they hold one amount, in whole
  // thousands, as in "Từ 6.900.000đ/khóa": a phone number looks much like one.
  const [, from = '', amount, per = ''] =
    /^\s*(từ\s+)?([1-9]\d{0,2}[.,\s]?\d{3}[.,\s]?000)(?:\s*(?:₫|đ|đồng|vn[dđ]))?(\s*\/\D*)?\s*$/i.exec(
      fee ?? '',
    ) ?? [];
  const { fmtVnd } = page.siteInfo();
  if (page.state.term === 'course' || !amount || !fmtVnd) return fee;
  return from + fmtVnd(Math.round((Number(amount.replace(/\D/g, '')) * 0.88) / 1000) * 1000) + per;
}

function perText(priceListed: boolean, term: State['term']): string {
  if (!priceListed) return 'chưa niêm yết';
  return term === 'full' ? 'trọn lộ trình, mỗi cấp độ' : 'mỗi cấp độ';
}

const noPromo = {
  value: '—',
  body: 'Ưu đãi cụ thể giữ trong tài liệu nội bộ, chưa công bố trên website.',
  until: 'Chờ xác nhận',
};
