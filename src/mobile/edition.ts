/**
 * The read-only window on production is built from the phone's screens. These are the words and small habits in which
 * the two differ; a screen that is laid out differently there has its layout in `operational/`.
 */
import { fold, text } from '../common/text';

interface Edition {
  readonly peopleTitle: string;
  readonly signOut: string;
  readonly unnamedTeacher: string;
  /** The same on a learner's home. */
  readonly unnamedNextTeacher: string;
  readonly noClassSessions: string;
  readonly searchesClassSessions: boolean;
  readonly drawsLearner: boolean;
  readonly hasForms: boolean;
  /** Above the materials, a parent's child stands in a line instead of a card. */
  readonly slimChildOverMaterials: boolean;
  /** The form in which a list compares what was typed with its rows. */
  searchForm(words: unknown): string;
  /** What an administrator's home says of where its records come from. */
  dataSource(): Readonly<{ badge: string; title: string; detail: string }>;
}

export const edition: Edition =
  EDITION === 'operational'
    ? {
        peopleTitle: 'Nhân sự & học viên',
        signOut: 'Đăng xuất / đổi vai',
        unnamedTeacher: 'Giáo viên',
        unnamedNextTeacher: 'Giáo viên',
        noClassSessions: 'Chưa có buổi học được xếp lịch.',
        searchesClassSessions: false,
        drawsLearner: false,
        hasForms: false,
        slimChildOverMaterials: false,
        searchForm: (words) => text(words).toLocaleLowerCase('vi'),
        dataSource: () => ({
          badge: 'Dữ liệu theo phạm vi tài khoản',
          title: 'Chế độ xác minh chỉ đọc',
          detail: 'Không lưu thay đổi trong giai đoạn xác minh',
        }),
      }
    : {
        peopleTitle: 'Hồ sơ trung tâm',
        signOut: 'Đăng xuất',
        unnamedTeacher: 'Giáo viên đã phân công',
        unnamedNextTeacher: 'Chưa phân công',
        noClassSessions: 'Không có buổi học phù hợp.',
        searchesClassSessions: true,
        drawsLearner: true,
        hasForms: true,
        slimChildOverMaterials: true,
        searchForm: fold,
        dataSource: () =>
          globalThis.QuiloSharedDemo
            ? {
                badge: 'Dữ liệu demo chung',
                title: 'Dữ liệu demo chung',
                detail: 'Web và app dùng chung dữ liệu mẫu',
              }
            : {
                badge: 'Dữ liệu trên máy',
                title: 'Bản demo cục bộ',
                detail: 'Chưa đồng bộ dữ liệu sản phẩm',
              },
      };
