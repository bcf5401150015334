/*
 * Gives the thank-you text for three kinds of form, each with a title, a message and the steps
 * that follow. `steps` runs while `THANKS` is being built, so it has to be declared above it.
 */
import { mint, navy, sun } from './tones';

/**
 * Turns pairs of title and body into numbered, coloured steps; the order of the arguments sets
 * both. The second pair has index 1, so it gets `no` '2' and the `sun` tone. A fourth would find
 * no tone at index 3 and fall back to `mint`.
 */
const steps = (...texts: readonly (readonly [title: string, body: string])[]) =>
  texts.map(([title, body], index) => ({
    no: String(index + 1),
    title,
    body,
    ...([mint, sun, navy][index] ?? mint),
  }));

/** What a visitor reads after sending a form, by the kind of form. */
export const THANKS = {
  lead: {
    title: 'Quilo đã nhận thông tin của bạn',
    body: 'Học vụ sẽ liên hệ để hẹn buổi kiểm tra. Không cần ôn bài trước.',
    steps: steps(
      ['Chọn giờ hẹn', 'Học vụ hỏi bạn tiện hôm nào và gần cơ sở nào.'],
      ['Làm bài kiểm tra', 'Học viên nghe, nói, đọc, viết theo sức mình, thấy khó thì bỏ qua.'],
      ['Nhận lộ trình', 'Bạn biết nên vào cấp nào, vì sao, và có những lớp nào đang xếp.'],
    ),
  },
  visit: {
    title: 'Hẹn gặp bạn ở Quilo',
    body: 'Lịch tham quan được giữ khi học vụ xác nhận với bạn. Bạn nhớ để ý điện thoại nhé.',
    steps: steps(
      ['Xác nhận buổi hẹn', 'Học vụ báo lại ngày, giờ và đường vào cơ sở.'],
      ['Ghé xem một lớp', 'Bạn ngồi cuối phòng, con có thể vào học cùng các bạn.'],
      ['Hỏi điều còn băn khoăn', 'Giáo viên ở lại sau giờ để trả lời, không cần quyết định ngay.'],
    ),
  },
  apply: {
    title: 'Cảm ơn thầy cô đã gửi hồ sơ',
    body: 'Phòng Nhân sự đọc từng hồ sơ và trả lời cả khi vị trí chưa phù hợp.',
    steps: steps(
      ['Đọc hồ sơ', 'Trưởng nhóm chuyên môn xem CV cùng video dạy thử.'],
      ['Hẹn trò chuyện', 'Thầy cô chọn gặp trực tiếp hoặc gọi trực tuyến.'],
      ['Dạy một buổi', 'Thầy cô chọn lứa tuổi muốn thử, học liệu đã có sẵn.'],
    ),
  },
};
