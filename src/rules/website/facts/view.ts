/*
 * Turns stored facts and entered contacts into one flat object of texts, links and flags for the
 * pages. build normalizes both inputs through mergeFacts and withContact, then viewOf tests the
 * facts and picks, field by field, either the claim or a wording that it is still to come. The
 * demoFill option opens campuses and prices alone; the other claims wait for their own fact.
 * draft, and draftAddr and draftPhone in the campus rows, hold provisional values whatever the
 * flags say, so public texts must not be taken from them.
 */
import { entryOf } from '../../../common/record';
import {
  type Centre,
  type CentreCampus,
  campusCounts,
  campuses as provisionalCampuses,
  withContact,
} from './centre';
import { type Facts, isConfirmed, mergeFacts } from './facts';
import { fmtVnd } from './money';

/**
 * Stands in for the phone and the email addresses where a page prints a line of text; the matching
 * links are closed separately.
 */
const PENDING_CONTACT = 'Kênh liên hệ sẽ được công bố khi trung tâm xác nhận.';
/**
 * Also handed out as pendingPrice, so a page can tell this answer of priceOf from an amount.
 */
const PENDING_PRICE = 'Học phí công bố sau khi trung tâm xác nhận.';
const PENDING_ADDR = 'Địa chỉ công bố sau khi trung tâm xác nhận.';

/**
 * The value may be of any type because build reduces it to a boolean: 0, an empty text, null and a
 * missing option all mean off.
 */
export interface ViewOptions {
  /** Shows the provisional campuses and prices. */
  readonly demoFill?: unknown;
}

/** What the website says of the centre: each claim confirmed, or a text that it is still to be announced. */
export type FactsView = ReturnType<typeof viewOf>;

/**
 * Without arguments this gives the strictest view, with nothing confirmed and nothing provisional
 * listed. The DEMO_FILL setting is not applied here but in live.ts, so a direct caller has to pass
 * demoFill itself.
 */
export function build(facts?: unknown, contact?: unknown, options?: ViewOptions | null): FactsView {
  return viewOf(mergeFacts(facts), withContact(contact), Boolean(options?.demoFill));
}

/**
 * Expects inputs that build has already completed, so no fact or contact is checked for absence
 * here. FactsView is inferred from the returned object: a field added there is part of the type at
 * once.
 */
function viewOf(facts: Facts, draft: Centre, demoFill: boolean) {
  const { hotline, founding, schools, students, classSize, callbackHours } = draft;
  // One fact covers the whole hotline: the number in texts, the 'tel:' links and the opening hours
  // open together.
  const contactOk = isConfirmed(facts.hotline);
  const mailOk = isConfirmed(facts.email);
  // This flag and the next are not returned. Pages see only their effect, an empty address in
  // partnerEmail or talentEmail and the pending text in partnerLine or talentLine.
  const partnerMailOk = isConfirmed(facts.partnerEmail);
  const talentMailOk = isConfirmed(facts.talentEmail);
  const campusOk = isConfirmed(facts.campuses);
  const priceOk = isConfirmed(facts.prices);
  const intakeOk = isConfirmed(facts.intake);
  // A single fact opens all four networks, Facebook, Instagram, YouTube and TikTok, while Zalo has
  // its own.
  const socialOk = isConfirmed(facts.social);
  const zaloOk = isConfirmed(facts.zalo);
  // Guards the numbers of students and schools, which are claimed in aboutMilestone and
  // ecoSchoolBody.
  const statsOk = isConfirmed(facts.stats);
  const promoOk = isConfirmed(facts.promos);
  const jobsOk = isConfirmed(facts.jobs);
  const newsOk = isConfirmed(facts.newsEvents);
  const partnerOk = isConfirmed(facts.partners);
  const histOk = isConfirmed(facts.history);
  const extraOk = isConfirmed(facts.includedExtras);
  // Every text that names callbackHours hangs on this flag, so the promise of a call within 24
  // hours appears in all of them or in none.
  const cbOk = isConfirmed(facts.callback);
  const sizeOk = isConfirmed(facts.classSize);
  const teacherOk = isConfirmed(facts.teachers);
  // campusOk stays strict and campusListed is the looser one. With no facts and demoFill on,
  // campusOk is false and campusListed true, so a page can list campuses and still know that they
  // are provisional. Prices work the same way.
  const campusListed = campusOk || demoFill;
  const priceListed = priceOk || demoFill;

  // Rows are built for all campuses even when they are not listed; only their contents change.
  // campuses.length therefore remains the real count, which aboutMilestone relies on.
  const campuses = provisionalCampuses.map((campus) => campusRow(campus, campusListed));
  const ticker = [
    'Lộ trình từ mẫu giáo đến IELTS',
    cbOk
      ? `Kiểm tra trình độ miễn phí — nhận lộ trình trong ${callbackHours} giờ`
      : 'Xem chương trình và để lại thông tin khi kênh nhận đăng ký sẵn sàng',
    contactOk ? `Hotline ${hotline.display}` : 'Liên hệ sẽ được công bố khi trung tâm xác nhận',
  ];
  // Shared by callCta and callAria, so the visible label and the one for screen readers cannot
  // drift apart.
  const callText = contactOk ? `Gọi ${hotline.display}` : 'Xem cách liên hệ';
  const sizeText = sizeOk ? `tối đa ${classSize} học viên` : 'Sĩ số công bố cùng lịch lớp';
  const onPortal = 'trên cổng học viên';

  // A closed link takes one of two forms. hotlineHref, emailHref, zaloHref and the social Href
  // fields become an empty text, which a page can test for; callHref and the Nav fields become
  // '#', so they can go straight into an anchor. The arrays defined below are returned by
  // reference and shared between views, so callers must not change them.
  return {
    draft,
    facts,
    contactOk,
    mailOk,
    campusOk,
    priceOk,
    campusListed,
    priceListed,
    demoFill,
    intakeOk,
    socialOk,
    zaloOk,
    statsOk,
    promoOk,
    jobsOk,
    newsOk,
    partnerOk,
    histOk,
    extraOk,
    cbOk,
    sizeOk,
    teacherOk,
    hotlineLabel: contactOk ? `Hotline ${hotline.display}` : PENDING_CONTACT,
    hotlineShort: contactOk ? hotline.display : 'Liên hệ',
    hotlineHref: contactOk ? `tel:${hotline.tel}` : '',
    callCta: callText,
    emailLabel: mailOk ? draft.email : PENDING_CONTACT,
    emailHref: mailOk ? `mailto:${draft.email}` : '',
    partnerEmail: partnerMailOk ? draft.partnerEmail : '',
    talentEmail: talentMailOk ? draft.talentEmail : '',
    hqLabel: isConfirmed(facts.hq) ? draft.hq : PENDING_ADDR,
    zaloHref: zaloOk ? draft.zalo : '',
    facebookHref: socialOk ? draft.facebook : '',
    instagramHref: socialOk ? draft.instagram : '',
    youtubeHref: socialOk ? draft.youtube : '',
    tiktokHref: socialOk ? draft.tiktok : '',
    ticker,
    metaDescription:
      'Trung tâm Anh ngữ Quilo — lộ trình liền mạch từ mẫu giáo đến IELTS. Thông tin học phí, cơ sở và liên hệ được công bố khi trung tâm xác nhận.',
    classSizeLabel: sizeText,
    rvkCadence: onPortal,
    ...campusCounts(campusListed ? provisionalCampuses : []),
    campuses,
    priceNote: priceListed
      ? 'Học phí tính theo cấp độ, đã bao gồm VAT và học liệu. Lớp tại cơ sở Hà Nội & TP.HCM có thể chênh lệch ±8% tuỳ khung giờ.'
      : 'Mức học phí trên trang này chưa được trung tâm xác nhận nên không niêm yết số. Giữ bản nháp trong tài liệu nội bộ.',
    promoTitle: promoOk ? 'Đang áp dụng trong tháng 8' : 'Ưu đãi sẽ công bố khi có',
    included: extraOk ? includedInFee : includedAnyway,
    includedLead: extraOk
      ? 'Những khoản mà nhiều trung tâm thu riêng, ở Quilo đã nằm trong học phí.'
      : 'Mức học phí và khoản kèm theo sẽ ghi rõ khi trung tâm công bố bảng giá.',
    teacherPhotoNote: teacherOk ? '' : 'Ảnh minh họa, chưa phải hồ sơ giáo viên đang đứng lớp.',
    ecoAiBody: extraOk
      ? 'Luyện nói không giới hạn với AI Coach, được chấm phát âm đến từng âm. Lớp IELTS còn được chấm sơ bộ Writing và Speaking.'
      : 'Quilo AI Coach đang xây dựng, chưa mở cho học viên. Không nhận luyện nói 24/7 trên website này.',
    ecoSchoolBody: statsOk
      ? `Chương trình được đưa vào ${schools} trường công lập và tư thục, đồng bộ với khung chương trình Bộ GD&ĐT.`
      : 'Quilo in School dành cho trường phổ thông hợp tác. Số trường và lịch tập huấn công bố khi có xác nhận.',
    aboutHero: histOk
      ? `Bắt đầu từ một lớp học ${founding.firstClass} người, năm ${founding.year}`
      : 'Lộ trình từ lớp nhỏ tới IELTS, có báo cáo tiến độ trên cổng học viên',
    aboutHeroBody: histOk
      ? 'Lớp đầu tiên của Quilo học trong một căn phòng thuê ở quận Cầu Giấy, Hà Nội. Từ đó đến nay chúng tôi vẫn tin: người học tiến bộ khi được nói thật nhiều, và giáo viên phải biết từng em đang vướng ở đâu.'
      : 'Quilo dạy theo lộ trình có mốc đầu ra. Số liệu cơ sở, năm thành lập và sĩ số lịch sử sẽ được công bố khi trung tâm xác nhận.',
    aboutMilestone: statsOk
      ? `${campuses.length} cơ sở, ${students} học viên, ${schools} trường hợp tác.`
      : 'Mạng lưới cơ sở và sĩ số toàn hệ thống chưa được công bố trên website.',
    partnersCaption: partnerOk
      ? 'Kiểm định & đối tác'
      : 'Đối tác kiểm định sẽ hiện logo khi có quyền sử dụng.',
    callbackLine: cbOk
      ? `Đội ngũ học vụ gọi lại trong ${callbackHours} giờ, kèm lộ trình đề xuất và lịch lớp gần bạn nhất.`
      : 'Website chưa nhận đăng ký trực tuyến. Khi trung tâm mở kênh liên hệ, học vụ sẽ hướng dẫn kiểm tra trình độ và lịch lớp.',
    formHint: intakeOk ? '' : 'Thông tin trên form chưa được gửi đi — chưa có nơi nhận đăng ký trên website.',
    thanksPendingTitle: 'Đăng ký chưa mở',
    thanksPendingBody:
      'Website hiện chưa nối kênh nhận form. Không có cuộc gọi tự động trong 24 giờ. Khi trung tâm xác nhận hotline hoặc email, các nút liên hệ sẽ mở.',
    newsHomeStem: newsOk,
    publicNewsIds: newsOk ? ['n1', 'n2', 'n3', 'n4', 'n5', 'n6'] : ['n1', 'n5'],
    jobsPayOn: jobsOk,
    jobCountLabel: jobsOk ? null : 'Vị trí tuyển dụng sẽ mở khi có đợt chính thức',
    intakeReady: intakeOk,
    pendingPrice: PENDING_PRICE,
    pendingContact: PENDING_CONTACT,
    tickerItems: ticker.map((t, key) => ({ t, key })),
    cityRows: campusListed ? listedCities : pendingCities,
    visitCampusOptions: campusListed
      ? campuses.map(({ name, city, key }) => ({ t: `${name} · ${city}`, key }))
      : [{ t: 'Chưa công bố cơ sở', key: 'pending' }],
    visitFormLead: campusListed
      ? 'Chọn cơ sở, chúng tôi xếp lịch dự giờ một buổi học trong tuần. Form này chưa gửi đi.'
      : 'Form này chưa gửi đi. Khi có địa chỉ cơ sở, học vụ sẽ hướng dẫn cách đặt lịch tham quan.',
    contactHeroTitle: campusListed ? 'Ghé thăm một buổi học' : 'Liên hệ khi kênh đã sẵn sàng',
    contactHeroBody: campusListed
      ? 'Chọn cơ sở gần bạn và khung giờ. Form trên website chưa gửi đi, nên chưa có cuộc gọi xác nhận.'
      : 'Chưa mở đặt lịch tham quan trên website. Không hẹn dự giờ hay cuộc gọi xác nhận cho tới khi trung tâm công bố cơ sở và kênh liên hệ.',
    // With jobs open, the page shows its own steps.
    hireSteps: jobsOk ? null : pendingHireSteps,
    applyLead: jobsOk
      ? 'Điền thông tin cơ bản, đội ngũ Nhân sự sẽ phản hồi trong 3 ngày làm việc.'
      : 'Website chưa nhận hồ sơ ứng tuyển. Không có email phản hồi tự động trong 3 ngày.',
    careersPerkTitle: jobsOk ? 'Sáu điều chúng tôi cam kết với giáo viên' : 'Làm việc tại Quilo',
    careersProcessTitle: jobsOk
      ? 'Quy trình tuyển dụng · 4 bước, tối đa 2 tuần'
      : 'Quy trình tuyển dụng công bố khi có đợt',
    callHref: contactOk ? `tel:${hotline.tel}` : '#',
    zaloNavHref: zaloOk ? draft.zalo : '#',
    emailNavHref: mailOk ? `mailto:${draft.email}` : '#',
    facebookNav: socialOk ? draft.facebook : '#',
    instagramNav: socialOk ? draft.instagram : '#',
    youtubeNav: socialOk ? draft.youtube : '#',
    tiktokNav: socialOk ? draft.tiktok : '#',
    socialTarget: socialOk ? '_blank' : '_self',
    callAria: callText,
    zaloAria: zaloOk ? 'Nhắn tin Zalo' : 'Zalo chưa công bố',
    payLabel: jobsOk ? '' : 'Mức lương công bố khi có đợt tuyển',
    talentLine: talentMailOk ? draft.talentEmail : PENDING_CONTACT,
    partnerLine: partnerMailOk ? draft.partnerEmail : PENDING_CONTACT,
    hoursLine: contactOk ? `${hotline.hours} mỗi ngày` : 'Giờ mở cửa công bố sau khi xác nhận',
    zaloLabel: zaloOk ? 'Zalo OA' : 'Zalo chưa công bố',
    contactEyebrow: cbOk ? `Phản hồi trong ${callbackHours} giờ` : 'Kênh liên hệ chờ xác nhận',
    rvkCadenceLabel: onPortal,
    sizeHero: sizeText,
    sizeChip: sizeOk ? `Lớp tối đa ${classSize} học viên` : 'Sĩ số theo từng lớp',
    fmtVnd,
    // Bound to the prices and the flag of this view, so a function taken from an older view keeps
    // answering as that view did. When listed, 'corp' gives 12_500_000 and thus '12.500.000₫',
    // while an unknown plan has no number and gives an empty text. When not listed, any plan,
    // known or not, gets the pending text.
    priceOf: (plan: string): string => (priceListed ? fmtVnd(entryOf(draft.prices, plan)) : PENDING_PRICE),
  };
}

/**
 * Both cases fill the same fields, so pages can read a row without asking whether campuses are
 * listed.
 */
function campusRow({ key, name, city, addr, phone }: CentreCampus, listed: boolean) {
  const shown = listed
    ? { name, city, addr, phone, rooms: '', open: '' }
    : {
        name: 'Cơ sở chờ xác nhận',
        city: 'Khu vực công bố sau',
        addr: PENDING_ADDR,
        phone: '',
        rooms: '',
        open: 'Giờ mở cửa công bố sau khi xác nhận',
      };
  // key survives in either case, so rows stay distinct even when their visible texts are all
  // alike. The real address and phone go along under draft names, apart from the addr and phone
  // that pages show.
  return { key, ...shown, draftAddr: addr, draftPhone: phone };
}

const includedInFee = [
  'Kiểm tra trình độ đầu vào',
  'Trọn bộ học liệu in + PDF',
  'Tài khoản AI Coach',
  'Báo cáo RVK định kỳ',
  'Thi thử & chấm chữa',
  'Học bù buổi vắng',
];
/**
 * The shorter list for the time before includedExtras is confirmed: it leaves out materials, AI
 * Coach, mock tests and make-up lessons, which would be claims about the fee.
 */
const includedAnyway = ['Kiểm tra trình độ đầu vào', 'Báo cáo tiến độ trên cổng học viên'];

/**
 * Fixed display rows, not derived from the campuses in centre.ts, so a change there does not reach
 * them. n is text with a leading zero.
 */
const listedCities = [
  { city: 'Hà Nội', detail: 'Cầu Giấy · Tây Hồ · Hai Bà Trưng · Long Biên', n: '04', key: 'hn' },
  { city: 'TP. Hồ Chí Minh', detail: 'Q.1 · Q.3 · Q.7 · Thủ Đức · Tân Bình', n: '05', key: 'hcm' },
  { city: 'Đà Nẵng', detail: 'Hải Châu · Sơn Trà', n: '02', key: 'dn' },
  { city: 'Hải Phòng', detail: 'Lê Chân', n: '01', key: 'hp' },
];
/**
 * One row with the same fields as the listed cities, so a page renders either list alike; a dash
 * takes the place of the count.
 */
const pendingCities = [{ city: 'Khu vực hoạt động', detail: PENDING_ADDR, n: '—', key: 'pending' }];

/**
 * Used only while jobs is unconfirmed. The steps promise no dates or deadlines, since those come
 * with a confirmed announcement.
 */
const pendingHireSteps = [
  {
    no: '1',
    title: 'Gửi hồ sơ',
    body: 'Kênh nhận hồ sơ mở khi có đợt tuyển. Form trên trang này chưa gửi đi.',
  },
  {
    no: '2',
    title: 'Phỏng vấn',
    body: 'Lịch và hình thức phỏng vấn ghi trong thông báo tuyển dụng đã xác nhận.',
  },
  { no: '3', title: 'Dạy thử', body: 'Không xếp lớp thật trên website khi chưa có đợt tuyển.' },
  {
    no: '4',
    title: 'Offer',
    body: 'Thời hạn trả lời offer công bố cùng đợt tuyển, không phải 48 giờ mặc định.',
  },
];
