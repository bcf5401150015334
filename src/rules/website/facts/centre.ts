/*
 * Holds the provisional contacts, figures, prices and campuses, and prepares them for the view.
 * withContact lays the entered contacts over DRAFT and yields a complete Centre, while
 * campusCounts words the headings for whatever list it is given. Neither looks at whether a fact
 * is confirmed: the view decides that, and hands campusCounts an empty list while campuses may not
 * be shown.
 */
import { fields } from '../../../common/record';

/** What the centre means to publish. The website shows a value only once its fact is confirmed. */
export interface Centre {
  /**
   * display goes into texts and tel into 'tel:' links, so the two are kept apart.
   */
  readonly hotline: { readonly display: string; readonly tel: string; readonly hours: string };
  readonly email: string;
  readonly partnerEmail: string;
  readonly talentEmail: string;
  readonly hq: string;
  readonly zalo: string;
  readonly facebook: string;
  readonly instagram: string;
  readonly youtube: string;
  readonly tiktok: string;
  /**
   * Printed as it stands, hence a text such as '18.000+' and not a number.
   */
  readonly students: string;
  readonly schools: string;
  readonly classSize: number;
  readonly callbackHours: number;
  /**
   * firstClass is the number of people in the first class.
   */
  readonly founding: { readonly year: number; readonly firstClass: number };
  /** In dong, for one level. */
  readonly prices: Readonly<Record<string, number>>;
}

/** Contacts and addresses are this installation's; the editor of the website may replace the contacts. */
export const DRAFT: Centre = {
  hotline: { display: '024 0000 0000', tel: '02400000000', hours: '8:00 – 21:00' },
  email: 'tuvan@quilo.example',
  partnerEmail: 'hoptac@quilo.example',
  talentEmail: 'tuyendung@quilo.example',
  hq: 'Tầng 5, Tòa nhà Quilo, 1 Đường Ô Ly, Hà Nội',
  zalo: 'https://quilo.example/zalo',
  facebook: 'https://quilo.example/facebook',
  instagram: 'https://quilo.example/instagram',
  youtube: 'https://quilo.example/youtube',
  tiktok: 'https://quilo.example/tiktok',
  students: '18.000+',
  schools: '40+',
  classSize: 12,
  callbackHours: 24,
  founding: { year: 2012, firstClass: 9 },
  prices: {
    kinder: 6_900_000,
    adventure: 6_900_000,
    discovery: 8_400_000,
    ielts: 9_800_000,
    corp: 12_500_000,
  },
};

export interface CentreCampus {
  readonly key: string;
  readonly name: string;
  readonly city: string;
  readonly addr: string;
  readonly phone: string;
}

/**
 * The view keeps this order in its campus rows and in the choices for a visit.
 */
export const campuses: readonly CentreCampus[] = [
  {
    key: 'cg',
    name: 'Quilo Cầu Giấy',
    city: 'Hà Nội',
    addr: '12 Đường Vở Mới, Cầu Giấy',
    phone: '024 0000 0001',
  },
  {
    key: 'hbt',
    name: 'Quilo Hai Bà Trưng',
    city: 'Hà Nội',
    addr: '34 Đường Bút Chì, Hai Bà Trưng',
    phone: '024 0000 0002',
  },
  {
    key: 'q1',
    name: 'Quilo Quận 1',
    city: 'TP.HCM',
    addr: '56 Đường Bảng Xanh, Quận 1',
    phone: '028 0000 0001',
  },
  {
    key: 'td',
    name: 'Quilo Thủ Đức',
    city: 'TP.HCM',
    addr: '78 Đường Cặp Sách, Thủ Đức',
    phone: '028 0000 0002',
  },
];

/** How many there are, as the website says it. */
export function campusCounts(listed: readonly Pick<CentreCampus, 'city'>[]) {
  if (listed.length === 0) {
    return {
      campusHeroTitle: 'Cơ sở đang được cập nhật',
      campusEyebrow: 'Danh sách cơ sở chờ xác nhận',
      campusLinkLabel: 'Xem thông tin cơ sở →',
    };
  }
  // Cities are told apart by their exact text. Two campuses in 'Hà Nội' and two in 'TP.HCM' give
  // 2, but a second spelling of a city would count as another one.
  const cities = new Set(listed.map(({ city }) => city)).size;
  return {
    campusHeroTitle: `${listed.length} cơ sở,\nmột chuẩn vận hành`,
    campusEyebrow: `${listed.length} cơ sở · ${cities} thành phố`,
    campusLinkLabel: `Xem tất cả ${listed.length} cơ sở →`,
  };
}

/** The centre with the contacts that an administrator entered; a blank one keeps what stands above. */
export function withContact(values: unknown): Centre {
  const entered = fields(values);
  // The type is tested first, so trim only ever meets a string. ' 1800 0000 ' is kept as '1800
  // 0000', while '  ', null and the number 5 fall back to the provisional text.
  const contact = (name: string, provisional: string) => {
    const value = entered[name];
    return (typeof value === 'string' && value.trim()) || provisional;
  };
  // The spread comes first so that the contacts below replace it; students, prices and the other
  // figures stay those of DRAFT. hotline is rebuilt whole, and each of its three parts falls back
  // on its own.
  return {
    ...DRAFT,
    hotline: {
      display: contact('hotlineDisplay', DRAFT.hotline.display),
      tel: contact('hotlineTel', DRAFT.hotline.tel),
      hours: contact('hotlineHours', DRAFT.hotline.hours),
    },
    email: contact('email', DRAFT.email),
    partnerEmail: contact('partnerEmail', DRAFT.partnerEmail),
    talentEmail: contact('talentEmail', DRAFT.talentEmail),
    hq: contact('hq', DRAFT.hq),
    zalo: contact('zalo', DRAFT.zalo),
    facebook: contact('facebook', DRAFT.facebook),
    instagram: contact('instagram', DRAFT.instagram),
    youtube: contact('youtube', DRAFT.youtube),
    tiktok: contact('tiktok', DRAFT.tiktok),
  };
}
