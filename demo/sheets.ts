/*
 * Supplies the contents of the demo's material files, looked up by file name. A .txt entry is
 * finished text, while a .pdf entry is a list of pages still to be drawn, so code that reads the
 * table has to tell a string from an array. In the template strings each line break and leading
 * space becomes part of the file, which is why their lines start at the left edge. Some entries
 * belong together: dap-an-chang-1.txt quotes progress-test-1-reading.pdf, and
 * dap-an-tro-choi-1.txt refers to questions 2 and 4 of mini-test-1.pdf.
 */
import type { Page } from './courses/print/pdf';

/**
 * Each argument after the title becomes one line, and an empty string leaves a blank row.
 * demo/pdf.ts neither wraps lines nor accepts characters outside printable ASCII, so long
 * sentences are split by hand and pages use three dots and a hyphen where the .txt entries can
 * have an ellipsis and a dash. Splitting the reading test differently would shift the line numbers
 * that its answer key gives. In on-the-farm.pdf the blanks count letters: three after moo for cow,
 * five after neigh for horse.
 */
const page = (title: string, ...lines: readonly string[]): Page => ({ title, lines });

/** What stands in the demo's material files, by file name. */
export const sheets: Readonly<Record<string, string | readonly Page[]>> = {
  'de-cuong-waystage.txt': `IELTS WAYSTAGE 4.5 · ĐỀ CƯƠNG

Chặng 1 (buổi 1 – 12): nói về bản thân, nghe thông tin đời thường, đọc lấy ý chính, viết thư.
Chặng 2 (buổi 13 – 24): nêu ý kiến, nghe bản đồ và hội thoại dài, đọc tìm bằng chứng, mô tả biểu đồ.

Kiểm tra: cuối mỗi chặng, đủ bốn kỹ năng.
Chuyên cần: đi muộn vẫn tính có mặt; buổi nghỉ của cả lớp được học bù.
Mỗi tuần cần khoảng 3 giờ tự học: 2 bài nghe, 1 bài đọc, 1 bài viết hoặc ghi âm.`,
  'speaking-your-home.pdf': [
    page(
      'Your home',
      'Do you live in a house or a flat?',
      'Which room do you like best?',
      'What can you see from your window?',
    ),
    page(
      'Useful words',
      'a balcony - a rooftop - an alley',
      'bright, cosy, noisy, spacious',
      'It looks out on ...',
    ),
    page(
      'Three steps',
      '1. Answer: I live in a flat on the sixth floor.',
      '2. Add a detail: It is small but very bright.',
      '3. Say why: I like it because I can see the lake.',
    ),
  ],
  'library-chart.pdf': [
    page(
      'Books borrowed from the school library',
      'January 120    February 90    March 150',
      'April 180      May 240        June 60',
      '',
      'A. Which month was the busiest? Which was the quietest?',
      'B. Finish the overview: Overall, borrowing ... until May and then ...',
      'C. Write two comparisons with "twice as many as" and "fewer than".',
      'D. Write at least 90 words. Do not list every number.',
    ),
  ],
  'progress-test-1-reading.pdf': [
    page(
      'Progress test 1: Reading',
      'The ferry to Cat Ba leaves three times a day in winter and every hour in summer.',
      'Tickets are sold on the quay, not on board. Bicycles travel free, but dogs need',
      'a ticket of their own. In strong wind the last ferry may leave early.',
      '',
      'True, False or Not Given?',
      '1. There are more ferries in summer than in winter.',
      '2. You can buy a ticket on the ferry.',
      '3. A dog ticket costs half the price of an adult ticket.',
      '4. The last ferry always leaves on time.',
    ),
  ],
  'dap-an-chang-1.txt': `ĐÁP ÁN · KIỂM TRA CHẶNG 1 · PHẦN ĐỌC

1 True – dòng 1: "three times a day in winter and every hour in summer".
2 False – dòng 2: "sold on the quay, not on board".
3 Not Given – bài chỉ nói chó cần vé riêng, không nói giá.
4 False – dòng 3: "may leave early".

Khi chữa: câu 3 nhiều bạn chọn False vì suy từ kinh nghiệm. Yêu cầu chỉ ra dòng chứa bằng chứng.`,
  'travel-words.pdf': [
    page(
      'Travel: where, how, who with',
      'Match the halves.',
      '1. catch             a. a hostel by the sea',
      '2. stay in           b. the night train',
      '3. get lost          c. in the old quarter',
      '4. try               d. the local food',
      '',
      'Ask a partner: What was the longest journey of your life?',
    ),
  ],
  'giao-an-buoi-15.txt': `GIÁO ÁN · BUỔI 15 · SPEAKING PART 2

0 – 10'   Khởi động: đoán địa điểm qua ba gợi ý của bạn.
10 – 30'  Xem dàn ý đã nộp, chọn hai dàn ý để cả lớp hỏi thêm.
30 – 60'  Nói theo cặp, đổi cặp ba lần: 1 phút, 1 phút rưỡi, 2 phút.
60 – 90'  Ghi âm lần cuối, nghe lại và đánh dấu chỗ ngập ngừng.
90 – 105' Part 3: "Why do people travel?" – mỗi bạn một lý do và một ví dụ.

Lưu ý: Khôi và Long cần câu mở đầu viết sẵn; Hà Anh thử nói không nhìn dàn ý.`,
  'cue-card-place.pdf': [
    page(
      'Describe a place you would like to visit',
      'You should say:',
      '  - where it is',
      '  - how you would get there',
      '  - who you would go with',
      'and explain why you would like to visit this place.',
      '',
      'One minute to prepare. Speak for one to two minutes.',
    ),
  ],
  'tu-vung-chang-1-cu.txt': `DANH SÁCH TỪ CHẶNG 1 (BẢN CŨ)

balcony – ban công · alley – ngõ · quay – bến tàu · borrow – mượn
crossroads – ngã tư · opposite – đối diện · steadily – đều đặn

Bộ thẻ từ mới có thêm ví dụ và phần nghe.`,
  'nhan-xet-ha-anh.txt': `NHẬN XÉT GIỮA CHẶNG · TRẦN HÀ ANH · WAY-01

Em nói tự nhiên, biết kể thêm ví dụ của riêng mình. Bài viết có giọng, ít lỗi thì.
Điều cần luyện: chọn số liệu khi mô tả biểu đồ thay vì liệt kê tất cả.
Ở nhà: mỗi tuần đọc một biểu đồ trên báo và nói câu tổng quan trong 20 giây.

Cô Giang`,
  'nhan-xet-minh-khoi.txt': `NHẬN XÉT GIỮA CHẶNG · TRẦN MINH KHÔI · WAY-01

Khôi nghe tốt, nhất là số và địa chỉ. Em làm nhanh nên hay bỏ sót đuôi -s, -es.
Em hợp với bài có nhịp: tập nói theo đoạn phim ngắn rồi tắt tiếng, tự lồng tiếng.
Gia đình nhắc em đọc lại bài hai phút trước khi nộp.

Cô Giang`,
  'mau-nhan-xet.txt': `MẪU NHẬN XÉT GIỮA CHẶNG

1. Một điều em làm tốt, kèm ví dụ đã thấy trên lớp.
2. Một điều cần luyện, viết thành việc làm được.
3. Một việc cho tuần này ở nhà, không quá 10 phút mỗi ngày.

Không so sánh với bạn khác. Không quy đổi sang điểm IELTS.`,
  'khung-giao-an-nghe.txt': `KHUNG GIÁO ÁN NGHE · SECTION 1 – 2

Trước khi nghe: đọc câu hỏi, đoán loại từ ở từng chỗ trống.
Nghe lần 1: làm bài. Nghe lần 2: soát chính tả và số ít – số nhiều.
Sau khi nghe: mở lời thoại, gạch dưới câu gây nhiễu.

Mỗi buổi chỉ chọn một bẫy để dạy kỹ.`,
  'dap-an-tfng.txt': `ĐÁP ÁN · BICYCLES OF THE CITY

1 T · 2 NG · 3 F · 4 T · 5 T · 6 NG · 7 F · 8 F · 9 T · 10 NG · 11 T · 12 F · 13 NG

Câu 6 và 10: bài có nhắc từ khóa nhưng không nói điều câu hỏi khẳng định.`,
  'de-cuong-a1.txt': `A1 · 48 BUỔI ĐẦU TIÊN VỚI TIẾNG ANH

Tháng 1: chào hỏi, số, màu, đồ dùng học tập.
Tháng 2: con vật, gia đình, cơ thể, đồ ăn.
Tháng 3: thời tiết, quần áo, ngôi nhà của con.
Các tháng sau: trường học, phố xá, kể một ngày của con.

Ba mẹ đồng hành: 5 phút mỗi tối, để con làm "cô giáo" dạy lại một từ.
Không cần sửa phát âm ngay; con nghe đúng nhiều lần rồi sẽ nói đúng.`,
  'colours-around-us.pdf': [
    page('What colour is it?', 'A banana is yellow.', 'The sky is blue.', 'A frog is green.'),
    page('Find and touch', 'Touch something red!', 'Touch something purple!', 'Touch something orange!'),
  ],
  'on-the-farm.pdf': [
    page(
      'On the farm',
      'Colour the animals. Write their names.',
      '',
      '1. It says moo.      _ _ _',
      '2. It says quack.    _ _ _ _',
      '3. It says oink.     _ _ _',
      '4. It says neigh.    _ _ _ _ _',
      '5. It says baa.      _ _ _ _ _',
      '6. It says cluck.    _ _ _',
    ),
  ],
  'my-family-tree.pdf': [
    page(
      'My family tree',
      'Draw or glue a picture in each box.',
      '',
      '[ grandma ]   [ grandpa ]   [ grandma ]   [ grandpa ]',
      '        [ mum ]                     [ dad ]',
      '                    [ me! ]',
      '',
      'Say: This is my ...',
    ),
  ],
  'mini-test-1.pdf': [
    page(
      'Game time 1',
      'Listen and do!',
      '1. Take three blue pencils.',
      '2. Put the book under the chair.',
      '3. Show me the rabbit.',
      '4. Say hello to a friend and ask: How are you?',
      '5. Clap seven times.',
    ),
  ],
  'dap-an-tro-choi-1.txt': `CÁCH CHẤM TRÒ CHƠI SỐ 1

Làm đúng sau một lần nghe: 2 sao. Cần nghe lại hoặc nhìn bạn: 1 sao.
Câu 2: "under" là trọng tâm, đặt lên ghế tính 1 sao.
Câu 4: chấp nhận mọi lời chào con tự nghĩ ra.

Không đọc số sao trước lớp; ghi vào phiếu quan sát.`,
  'phieu-quan-sat-a1.txt': `PHIẾU QUAN SÁT LỚP A1

□ Các con nói nhiều hơn giáo viên
□ Mỗi con được gọi tên ít nhất ba lần
□ Hoạt động đổi nhịp sau 7 – 10 phút
□ Lời hướng dẫn ngắn, có làm mẫu
□ Con ngồi cuối lớp nhìn rõ bảng

Một điều nên giữ:
Một điều thử thay đổi:`,
  'muoi-tro-khoi-dong.txt': `MƯỜI TRÒ KHỞI ĐỘNG KHÔNG CẦN CHUẨN BỊ

1 Đoán vật trong túi · 2 Truyền tiếng vỗ tay · 3 Đứng lên nếu con thích…
4 Vẽ vào lưng bạn · 5 Từ nối đuôi · 6 Người dẫn đường bịt mắt
7 Tượng đá theo con vật · 8 Ai đổi chỗ? · 9 Đếm đến 20 không trùng lời · 10 Nói thầm`,
  'circles-and-squares.pdf': [
    page(
      'Circles and squares',
      'Colour the circles red.',
      'Colour the squares yellow.',
      '',
      '( )    [ ]    ( )    ( )    [ ]',
      '',
      '[ ]    [ ]    ( )    [ ]    ( )',
    ),
  ],
  'giao-an-day-thay.txt': `GIÁO ÁN BUỔI 13 · DÀNH CHO CÔ DẠY THAY

Bài hát mở đầu: "Hello Toby" (gấu ở ngăn tủ thứ hai).
Chủ đề: đồ chơi – ball, car, doll. Cho các bé chọn và đổi đồ chơi, nói "Here you are".
Kết thúc: đọc "Toby's toy box", mỗi bé lật một trang.

Lưu ý: Bảo An dị ứng dứa. Khải Phong cần ngồi gần cửa sổ. Ba của Diệp Chi đón muộn 10 phút.
Tên ở nhà: Bông (Gia Hân), Bi (Bảo Nam), Sóc (Minh Thư), Tôm (Đức Nguyên).`,
  'find-someone-who.pdf': [
    page(
      'Find someone who ...',
      '... has a birthday in summer      ______________',
      '... can ride a bicycle            ______________',
      '... has two brothers              ______________',
      "... doesn't like chocolate        ______________",
      '... reads before bed              ______________',
      '',
      'Ask full questions. Write a different name each time.',
    ),
  ],
  'gioi-thieu-pre-a.txt': `IELTS PRE-A · DÀNH CHO PHỤ HUYNH

Khóa dành cho học sinh lớp 8 – 9 đã có nền ngữ pháp ở trường, chưa quen nghe và nói dài.
Con sẽ học cách nghe lấy ý, đọc nhanh, viết đoạn 80 từ và nói liền mạch một phút.
Buổi học thử: con làm một bài nói ngắn với cô Yến, phụ huynh nhận nhận xét ngay sau giờ.`,
  'mini-debate.pdf': [
    page(
      'Homework: yes or no?',
      'Team A: Homework helps us remember.',
      'Team B: We need time to play and sleep.',
    ),
    page(
      'Say it politely',
      'I see your point, but ...',
      'That is true. However, ...',
      'Can you give an example?',
    ),
  ],
};
