/** What the dialog asks before typed input is lost. */
export const questions = {
  close: {
    title: 'Đóng mà chưa lưu?',
    text: 'Những gì bạn vừa nhập sẽ mất.',
    keep: 'Quay lại nhập tiếp',
    discard: 'Đóng và bỏ',
  },
  newMaterial: {
    title: 'Bỏ thay đổi để tạo mục mới?',
    text: 'Mục đang sửa có thay đổi chưa lưu. Tạo mục mới sẽ bỏ các thay đổi này.',
    keep: 'Tiếp tục sửa',
    discard: 'Bỏ và tạo mục mới',
  },
  clearAsg: {
    title: 'Bỏ bài đang soạn?',
    text: 'Bài giao đang soạn có thay đổi chưa lưu. Làm bài mới sẽ xóa các thay đổi này.',
    keep: 'Tiếp tục sửa',
    discard: 'Bỏ và soạn bài mới',
  },
} as const;

/**
 * Taken from the keys above, so a new entry widens the type by itself, and a name without its
 * title, text and two button labels does not compile where a `Question` is expected.
 */
export type Question = keyof typeof questions;
