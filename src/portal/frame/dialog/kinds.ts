import { entryOf, fields, list } from '../../../common/record';
import { text } from '../../../common/text';
import type { Portal } from '../../portal';

type Tone = 'warn' | 'danger' | 'info';

/** What the headings read of the dialogs' owners; each is there once its owner is. */
interface OwnersState {
  readonly modal: string;
  readonly catEdit?: { readonly kind: string; readonly id: string } | null;
  readonly catStat?: { readonly kind: string; readonly status: string } | null;
  readonly classEditCode?: string;
  readonly famSide?: string;
  readonly fbAssignments?: readonly unknown[] | null;
  readonly gvClass?: string;
  readonly lmsClassId?: string;
  readonly matEditId?: string;
  readonly peopleEditId?: string;
  readonly r4Pid?: string;
  readonly r4View?: string;
  readonly sc?: { readonly classId: string } | null;
  readonly schedEdit?: object | null;
  readonly siteEdit?: { readonly type: string; readonly isNew?: boolean } | null;
  readonly stdPickPid?: string;
}

interface Owners {
  readonly state: OwnersState;
  /** The session whose own plan, or whose course's standard, is open. */
  readonly _planCtx?: { readonly label: string } | null;
  readonly _stdCtx?: { readonly label: string } | null;
}

type Words = string | ((state: OwnersState, page: Portal & Owners) => string);

interface Frame {
  readonly title: Words;
  readonly lead: Words;
  /** `s` is 460 px wide, `m` 620, `l` 820. */
  readonly size: 's' | 'm' | 'l';
  readonly kicker: string;
  readonly tone?: Tone | ((state: OwnersState) => Tone);
}

const place = (kind: string | undefined) => (kind === 'room' ? 'phòng' : 'cơ sở');
const ofClass = (id: string | undefined) => (id ? `Lớp ${id}` : '');

/** The title that a loaded assignment shows. */
function assignmentTitle({ modal, fbAssignments }: OwnersState): string {
  const found = list(fbAssignments).map(fields);
  return text(found.find(({ id }) => id === dialogId(modal))?.title).trim();
}

const coverageTitles = {
  mat: 'Chi tiết tài liệu',
  pub: 'Kiểm người nhận trước khi phát hành',
  map: 'Gắn nguồn từ kho vào buổi',
};
const coverageLeads = {
  pub: 'Xem ai sẽ nhận trước khi ghi. Giáo án, đáp án không bao giờ tới học viên / phụ huynh.',
  map: 'Tạo bản nháp cấp khóa chưa có tệp, hoặc gắn thêm buổi cho bản có sẵn. Không tải tệp tự động.',
};

/** Every dialog of the portal: what its frame says and how wide it is. */
const kinds = {
  class: {
    title: ({ classEditCode }) => (classEditCode ? `Sửa lớp ${classEditCode}` : 'Tạo lớp mới'),
    lead: 'Mã lớp, khóa học, giáo viên chủ nhiệm, lịch và phòng.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
  },
  classWizard: {
    title: 'Tạo lớp mới (4 bước)',
    lead: 'Lùi / tiến giữ nháp; chỉ bước cuối mới ghi. Hủy trước khi xác nhận không ghi gì.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
  },
  enroll: {
    title: 'Ghi danh học viên',
    lead: 'Chọn lớp và học viên, hoặc chuyển lớp cho học viên đang học.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
  },
  enrollBulk: {
    title: 'Ghi danh nhiều học viên',
    lead: 'Chọn nhiều hồ sơ → Kiểm tra từng dòng → ghi các dòng đã chọn.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
  },
  clash: {
    title: 'Cảnh báo trùng lịch học viên',
    lead: 'Chưa ghi gì. Xem các buổi trùng rồi quyết định.',
    size: 's',
    kicker: 'Lớp & ghi danh',
    tone: 'warn',
  },
  staffChange: {
    title: ({ sc }) => ['Đổi / thêm giáo viên', sc?.classId].filter(Boolean).join(' · '),
    lead: 'Chọn kiểu thay đổi và ngày hiệu lực, xem ảnh hưởng rồi mới xác nhận. Buổi đã dạy giữ người đã dạy.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    tone: 'warn',
  },
  staff: {
    title: 'Thêm nhân sự',
    lead: 'Nhập email để xem người đó đã có tài khoản chưa.',
    size: 's',
    kicker: 'Nhân sự',
  },
  staffProfile: {
    title: 'Hồ sơ nhân sự',
    lead: 'Mã, chức danh, chương trình dạy được, khoảng nhận lớp.',
    size: 'm',
    kicker: 'Nhân sự',
  },
  people: {
    title: ({ peopleEditId }) => (peopleEditId ? 'Sửa hồ sơ' : 'Thêm hồ sơ'),
    lead: ({ peopleEditId }) =>
      peopleEditId
        ? 'Đổi họ tên hoặc số điện thoại của hồ sơ đang chọn.'
        : 'Dành cho học viên hoặc phụ huynh chưa có tài khoản đăng nhập.',
    size: 'm',
    kicker: 'Học viên & phụ huynh',
  },
  family: {
    title: ({ famSide }) => (famSide === 'ph' ? 'Liên kết phụ huynh' : 'Thêm con'),
    lead: 'Chọn hồ sơ rồi xem lại hai bên trước khi lưu.',
    size: 'm',
    kicker: 'Liên kết gia đình',
  },
  familyApprove: {
    title: 'Duyệt liên kết phụ huynh',
    lead: 'Chỉ xác nhận sau khi đã kiểm tra quan hệ với học viên.',
    size: 's',
    kicker: 'Liên kết gia đình',
    tone: 'warn',
  },
  revoke: {
    title: 'Thu hồi liên kết',
    lead: 'Xem hệ quả trước khi thu hồi.',
    size: 's',
    kicker: 'Liên kết gia đình',
    tone: 'danger',
  },
  restore: { title: 'Khôi phục liên kết', lead: '', size: 's', kicker: 'Liên kết gia đình', tone: 'warn' },
  assign: {
    title: 'Cấp vai trò tài khoản mới',
    lead: 'Tài khoản đăng nhập đã có sẵn — chỉ gán vai trò học viên, phụ huynh hoặc giáo viên.',
    size: 's',
    kicker: 'Phân quyền',
    tone: 'warn',
  },
  catalogEdit: {
    title: ({ catEdit }) => `${catEdit?.id ? 'Sửa' : 'Thêm'} ${place(catEdit?.kind)}`,
    lead: 'Mã không trùng (phòng: không trùng trong cơ sở). Đổi tên / mã giữ nguyên bản ghi và chống trùng lịch.',
    size: 's',
    kicker: 'Thiết lập',
  },
  catalogStatus: {
    title: ({ catStat }) =>
      `${catStat?.status === 'inactive' ? 'Ngừng dùng' : 'Khôi phục'} ${place(catStat?.kind)}`,
    lead: 'Không xóa lịch sử; không tự hủy / dời buổi.',
    size: 'm',
    kicker: 'Thiết lập',
    tone: ({ catStat }) => (catStat?.status === 'inactive' ? 'danger' : 'warn'),
  },
  session: {
    title: ({ schedEdit }) => (schedEdit ? 'Sửa hoặc dời buổi' : 'Tạo buổi học'),
    lead: 'Giờ theo múi giờ Việt Nam. Hệ thống tự kiểm trùng lớp, giáo viên và phòng.',
    size: 'm',
    kicker: 'Lịch học',
  },
  sessionView: {
    title: 'Chi tiết buổi học',
    lead: () => globalThis.OEScheduleOps?.sessionViewLead(globalThis.OEAuth?.state.user?.role ?? '') ?? '',
    size: 'm',
    kicker: 'Lịch học',
    tone: 'info',
  },
  sessionCancel: {
    title: 'Hủy buổi học',
    lead: 'Xem hệ quả trước khi hủy.',
    size: 's',
    kicker: 'Lịch học',
    tone: 'danger',
  },
  series: {
    title: 'Tạo lịch lặp theo tuần',
    lead: 'Chọn lớp, thứ, giờ, khoảng ngày và buổi nội dung bắt đầu. Xem trước từng ngày rồi mới tạo.',
    size: 'l',
    kicker: 'Lịch học',
  },
  makeup: {
    title: 'Tạo buổi bù cả lớp',
    lead: 'Giữ nội dung và học liệu của buổi nghỉ. Chọn ngày, giờ, giáo viên, phòng — hệ thống kiểm trùng lịch.',
    size: 'm',
    kicker: 'Lịch học',
    tone: 'warn',
  },
  bulkMove: {
    title: 'Dời nhiều buổi',
    lead: 'Chọn buổi → xem trước từng dòng (máy chủ kiểm) → xác nhận. Mỗi buổi dời riêng, có kết quả từng dòng.',
    size: 'l',
    kicker: 'Lịch học',
    tone: 'warn',
  },
  brand: {
    title: 'Chi tiết buổi học',
    lead: 'Đóng hộp thoại để quay lại danh sách.',
    size: 's',
    kicker: 'Lịch học',
    tone: 'info',
  },
  gvLog: {
    title: 'Ghi nhận buổi học',
    lead: 'Nội dung đã dạy, bài tập, nhận xét chung và việc buổi sau.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
  logContent: {
    title: 'Chọn nội dung buổi',
    lead: 'Buổi cũ chưa gắn số nội dung — chọn trước khi ghi nhật ký.',
    size: 's',
    kicker: 'Giảng dạy',
  },
  subRecord: {
    title: 'Ghi buổi dạy thay',
    lead: 'Nhật ký và điểm danh tối thiểu của đúng buổi bạn được gán.',
    size: 'm',
    kicker: 'Dạy thay',
    tone: 'warn',
  },
  asg: {
    title: 'Giao bài',
    lead: 'Tiêu đề, hướng dẫn, hạn nộp và thang điểm. Lưu nháp trước khi phát hành.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
  grade: {
    title: (state) => ['Bài nộp', assignmentTitle(state)].filter(Boolean).join(' · '),
    lead: ({ gvClass }) => ofClass(gvClass),
    size: 'l',
    kicker: 'Giảng dạy',
  },
  report: {
    title: 'Nhận xét tiến độ',
    lead: 'Học viên và phụ huynh chỉ thấy bản đã công bố.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
  submit: {
    title: (state) => assignmentTitle(state) || 'Nộp bài',
    lead: ({ lmsClassId }) => ofClass(lmsClassId) || 'Bài của lớp đang xem',
    size: 'm',
    kicker: 'Bài tập',
  },
  submission: {
    title: 'Bài đã nộp',
    lead: 'Bản nộp gần nhất được lưu trên hệ thống.',
    size: 'm',
    kicker: 'Bài tập',
    tone: 'info',
  },
  material: {
    title: ({ matEditId }) => (matEditId ? 'Sửa học liệu' : 'Thêm học liệu'),
    lead: 'Lưu trước, phát hành sau khi đã đính tệp hoặc đường dẫn.',
    size: 'l',
    kicker: 'Học liệu',
  },
  r4: {
    title: ({ r4View, r4Pid }, page) =>
      entryOf(coverageTitles, r4View) ?? `Học liệu theo buổi · ${page.progName(r4Pid)}`,
    lead: ({ r4View }) =>
      entryOf(coverageLeads, r4View) ??
      'Mục lục, nguồn trong kho, bản ghi web và trạng thái phát hành — tách riêng từng cột.',
    size: 'l',
    kicker: 'Học liệu',
  },
  sessPlan: {
    title: 'Sửa nội dung đào tạo',
    lead: (_, { _planCtx }) => text(_planCtx?.label),
    size: 'm',
    kicker: 'Học liệu',
  },
  sessLinks: {
    title: 'Nguồn riêng GV của buổi',
    lead: (_, { _planCtx }) => text(_planCtx?.label),
    size: 'm',
    kicker: 'Học liệu',
  },
  stdPick: {
    title: 'Nội dung chuẩn của khóa',
    lead: ({ stdPickPid }, page) => (stdPickPid ? `${page.progName(stdPickPid)} — chọn buổi` : ''),
    size: 'm',
    kicker: 'Học liệu',
    tone: 'info',
  },
  stdEdit: {
    title: 'Sửa nội dung chuẩn của khóa',
    lead: (_, { _stdCtx }) => text(_stdCtx?.label),
    size: 'l',
    kicker: 'Học liệu',
  },
  cert: {
    title: 'Chứng nhận',
    lead: 'Lưu nháp trước; gắn tệp PDF / ảnh; công bố sau khi kiểm. Chỉ quản trị.',
    size: 'm',
    kicker: 'Chứng nhận',
  },
  certPub: {
    title: 'Công bố chứng nhận',
    lead: 'Kiểm người nhận và tệp trước khi công bố.',
    size: 's',
    kicker: 'Chứng nhận',
    tone: 'warn',
  },
  certRev: {
    title: 'Thu hồi chứng nhận',
    lead: 'Thu hồi có lý do; lịch sử giữ nguyên.',
    size: 's',
    kicker: 'Chứng nhận',
    tone: 'danger',
  },
  certHist: {
    title: 'Lịch sử chứng nhận',
    lead: 'Tạo, sửa, tải / thay tệp, công bố, thu hồi — chỉ quản trị xem.',
    size: 'm',
    kicker: 'Chứng nhận',
    tone: 'info',
  },
  certView: {
    title: 'Xem chứng nhận',
    lead: 'Tệp mở tại chỗ theo quyền; Tải về để lưu.',
    size: 'l',
    kicker: 'Chứng nhận',
    tone: 'info',
  },
  site: {
    title: ({ siteEdit }) => (siteEdit?.isNew ? 'Thêm nội dung website' : 'Sửa nội dung website'),
    lead: ({ siteEdit }) => text(entryOf(globalThis.OESiteContent?.TYPES, siteEdit?.type)?.label),
    size: 'l',
    kicker: 'Nội dung website',
  },
} as const satisfies Readonly<Record<string, Frame>>;

export type DialogKind = keyof typeof kinds;

/** Before the colon of `grade:A1`, which names the record that the dialog is about. */
export const dialogKind = (modal: string): string => modal.replace(/:.*/s, '');
export const dialogId = (modal: string): string => modal.slice(dialogKind(modal).length + 1);

/** For a dialog's own feature: `export const shows = opens('session');` */
export function opens(...wanted: readonly DialogKind[]): (page: Portal) => boolean {
  return ({ state }) => wanted.some((kind) => kind === dialogKind(state.modal));
}

export interface Heading {
  readonly title: string;
  readonly lead: string;
  readonly size: Frame['size'];
  readonly kicker: string;
  readonly tone: Tone | '';
}

export function headingOf(portal: Portal): Heading {
  const page: Portal & Owners = portal;
  const state: OwnersState = page.state;
  const frame: Frame | undefined = entryOf<Frame>(kinds, dialogKind(state.modal));
  const words = (source: Words = '') => (typeof source === 'string' ? source : source(state, page));
  const tone = frame?.tone ?? '';
  return {
    title: words(frame?.title),
    lead: words(frame?.lead),
    size: frame?.size ?? 'm',
    kicker: frame?.kicker ?? '',
    tone: typeof tone === 'string' ? tone : tone(state),
  };
}

const shortNames: Readonly<Record<string, string>> = {
  enrollBulk: 'Bulk',
  classWizard: 'Wizard',
  catalogEdit: 'CatEdit',
  catalogStatus: 'CatStat',
};

const flags = Object.keys(kinds).map(
  (kind) =>
    [kind, `modalIs${shortNames[kind] ?? kind.replace(/^./, (first) => first.toUpperCase())}`] as const,
);

/** `modalIsSession` and its like: which form stands in the dialog. */
export function kindFlags(modal: string): Readonly<Record<string, boolean>> {
  const open = dialogKind(modal);
  const isOpen = (kind: string) => kind === open && (kind !== 'submission' || dialogId(modal) !== '');
  return Object.fromEntries(flags.map(([kind, flag]) => [flag, isOpen(kind)]));
}
