/*
 * Holds the lesson notes of the demo's classes as plain data, keyed by class code and then by
 * session number. The numbers need not run without gaps: `A1-07` goes from 11 to 13, `KA-03` from
 * 7 to 9, and `KB-01` has only 70, so the count of entries does not tell the last session. Notes
 * also lean on each other and on the materials. Session 11 of `WAY-01` announces the test of
 * session 12, and the materials list has a paper and an answer key with that same `sessionNo`, so
 * renumbering has to touch both places.
 */
import type { ClassRecord, SessionLog } from '../src/records';

/**
 * Only the written part of a `SessionLog`: what was taught and the homework are required, the
 * other three may be missing. Picking from the record type makes a renamed field fail to compile
 * here. The entry does not know its own class or session, since both exist only as keys in
 * `lessons`. Those keys are strings at run time and are listed in ascending numeric order wherever
 * they stand in the literal. A lookup can find nothing, as with session 12 of `A1-07`, so a reader
 * has to handle undefined.
 */
type Lesson = Pick<SessionLog, 'taught' | 'homework'> &
  Partial<Pick<SessionLog, 'generalNote' | 'nextWork' | 'speakingLink'>>;

/** What the teachers wrote down, by class and session number. A session without an entry has no log yet. */
export const lessons: Readonly<Record<ClassRecord['code'], Readonly<Record<number, Lesson>>>> = {
  'WAY-01': {
    1: {
      taught:
        'Làm quen, thống nhất nội quy. Speaking Part 1 chủ đề nhà ở: trả lời đủ ba ý. Ôn thì hiện tại đơn qua thói quen hằng ngày.',
      homework: 'Ghi âm 1 phút "Do you live in a house or a flat?". Học 20 từ chỉ phòng và đồ đạc.',
      generalNote: 'Lớp còn ngại nói. Xếp chỗ theo cặp mạnh – yếu từ buổi sau.',
    },
    2: {
      taught: 'Listening Section 1: nghe số điện thoại, địa chỉ, tên đánh vần. Phân biệt 13/30, 15/50.',
      homework: 'Làm 2 bài nghe điền biểu mẫu, chép lại 5 chỗ nghe sai và lý do.',
    },
    3: {
      taught: 'Reading: skimming lấy ý chính từng đoạn, chọn tiêu đề cho bài "Street food in Hanoi".',
      homework: 'Đọc bài "The night market", gạch chân câu chủ đề của 5 đoạn.',
      nextWork: 'Mang theo một bức ảnh phòng riêng để viết thư mô tả.',
    },
    4: {
      taught: 'Writing: thư thân mật 100 từ, mở – thân – kết, cách mời và hẹn giờ. Sửa chung hai thư mẫu.',
      homework: 'Nộp thư mời bạn dự sinh nhật trên hệ thống.',
    },
    5: {
      taught: 'Ngữ pháp: quá khứ đơn và quá khứ tiếp diễn qua chuyện "The day I got lost".',
      homework: 'Viết 8 câu kể một lần đi lạc hoặc đến muộn, dùng đủ when và while.',
    },
    6: {
      taught: 'Speaking Part 2: thẻ "A person who helped you". Tập ghi ý trong 1 phút, nói đủ 1 phút rưỡi.',
      homework: 'Quay video bài nói, tự chấm theo bốn ô: đủ ý, trôi chảy, từ vựng, phát âm.',
      generalNote: 'Hà Anh và Huy nói trên 90 giây. Long, Kiệt mới được khoảng 40 giây, cần dàn ý dày hơn.',
      speakingLink: 'https://example.com/way-01/part-2',
    },
    7: {
      taught:
        'Listening Section 2: theo bản đồ công viên. Từ chỉ phương hướng, vị trí; bẫy "opposite – next to".',
      homework: 'Vẽ sơ đồ từ nhà đến trường rồi đọc chỉ đường cho người nhà nghe.',
    },
    8: {
      taught: 'Reading: True / False / Not Given. So từng từ khóa với câu trong bài, không suy đoán.',
      homework: 'Làm bài "Bicycles of the city" (13 câu), ghi số dòng chứa bằng chứng.',
    },
    9: {
      taught: 'Học bù. Writing Task 1: đọc biểu đồ cột, câu tổng quan, nhóm từ tăng – giảm – giữ nguyên.',
      homework: 'Viết riêng đoạn tổng quan cho ba biểu đồ trong phiếu.',
      generalNote: 'Đủ 12 bạn trừ Mai; các em tự hẹn nhau đến sớm.',
    },
    10: {
      taught: 'So sánh hơn, so sánh nhất và "twice as many as" trong biểu đồ. Viết thân bài theo cặp.',
      homework: 'Hoàn thành bài mô tả biểu đồ số sách thư viện cho mượn, nộp trên hệ thống.',
    },
    11: {
      taught: 'Phát âm đuôi -ed và -s. Đọc nối, chép chính tả đoạn ngắn 60 từ, soát lỗi chéo.',
      homework: 'Đọc to đoạn "A rainy Sunday" ba lần, thu lần đọc tốt nhất.',
      nextWork: 'Ôn buổi 1 – 11, buổi sau kiểm tra chặng 1.',
    },
    12: {
      taught: 'Kiểm tra chặng 1: nghe 20 câu, đọc 20 câu, viết 100 từ. Phần nói gọi từng cặp.',
      homework: 'Nghỉ bài viết. Xem lại phần nghe với lời thoại đã phát.',
      generalNote: 'Phần nghe khá hơn đầu khóa rõ rệt; phần đọc nhiều bạn hết giờ ở bài cuối.',
    },
    13: {
      taught: 'Trả và chữa bài kiểm tra chặng. Mỗi bạn lập sổ lỗi: ba lỗi lặp lại nhiều nhất và cách tránh.',
      homework: 'Viết lại phần Writing theo sổ lỗi của mình.',
    },
    14: {
      taught:
        'Speaking Part 3: nêu ý kiến về du lịch, thêm lý do và ví dụ. Cụm "It depends on…", "The main reason is…".',
      homework: 'Chuẩn bị thẻ "A place you would like to visit", nộp dàn ý trước buổi thực hành.',
    },
  },
  'A1-07': {
    1: {
      taught: 'Chào hỏi, giới thiệu tên. Bài hát "Hello, how are you?". Trò chơi ném bóng gọi tên.',
      homework: 'Con chào mọi người trong nhà bằng tiếng Anh trước bữa tối.',
      generalNote: 'An Nhiên và Nhi còn nhớ lớp cũ, ngồi cạnh nhau thì mạnh dạn hơn.',
    },
    2: {
      taught: 'Số 1 – 10. Đếm bút, đếm ghế, nhảy lò cò theo số. Tập viết số bằng chữ: one, two, three.',
      homework: 'Đếm bậc cầu thang nhà mình, viết số đếm được vào vở.',
    },
    3: {
      taught: 'Màu sắc: red, blue, green, yellow, orange, purple. Tìm đồ vật theo màu trong lớp.',
      homework: 'Tô cầu vồng trong phiếu và đọc tên từng màu cho bố mẹ nghe.',
    },
    4: {
      taught: 'Đồ dùng học tập và câu "This is my…". Các con tự bày bàn học rồi giới thiệu.',
      homework: 'Dán nhãn tiếng Anh lên 5 đồ dùng trong cặp.',
    },
    5: {
      taught: 'Phonics: âm /b/ và /p/. Thổi mẩu giấy để thấy hơi bật. Từ: bag, book, pen, pink.',
      homework: 'Nghe lại file âm b – p, khoanh từ nghe được ở trang 9.',
      generalNote: 'Khoa và Quân còn lẫn hai âm, cô cho luyện riêng 5 phút cuối giờ.',
    },
    6: {
      taught: 'Con vật nuôi: cat, dog, fish, bird, rabbit. Hỏi đáp "What is it?" với thẻ úp.',
      homework: 'Vẽ con vật con thích nhất, viết tên bên dưới.',
    },
    7: {
      taught: 'Con vật ở trang trại, tiếng kêu của chúng. Đóng kịch ngắn "The noisy farm".',
      homework: 'Tô màu và viết tên 6 con vật trong phiếu "On the farm".',
    },
    8: {
      taught: 'Ôn tập buổi 1 – 7 bằng bốn trạm trò chơi. Thầy Daniel hỏi nhanh từng bạn.',
      homework: 'Không có bài viết. Con kể một trò con thích nhất hôm nay.',
    },
    9: {
      taught: 'Gia đình: mum, dad, brother, sister, grandma, grandpa. Câu "This is my mum."',
      homework: 'Chọn một tấm ảnh gia đình mang đến lớp.',
    },
    10: {
      taught: 'Mang ảnh gia đình lên giới thiệu. Hỏi "Who is this?", trả lời đủ câu.',
      homework: 'Điền cây gia đình trong phiếu, tập đọc từ trên xuống.',
      generalNote: 'An Nhiên lần đầu lên trước lớp một mình, cả lớp vỗ tay rất lâu.',
    },
    11: {
      taught: 'Cơ thể: head, shoulders, knees, toes. Trò "Simon says". Nghe lệnh touch, shake, clap.',
      homework: 'Làm "Simon says" với cả nhà, con làm người ra lệnh.',
    },
    13: {
      taught: 'Đồ ăn con thích: apple, banana, rice, noodles, milk. "I like… / I don\'t like…".',
      homework: 'Hỏi 3 người trong nhà thích ăn gì, đánh dấu vào bảng.',
    },
    14: {
      taught: 'Phonics: âm /f/ và /v/ với gương nhỏ. Đọc truyện "Five fish". Tập viết chữ f, v.',
      homework: 'Viết f – v mỗi chữ một dòng, đọc truyện cùng bố hoặc mẹ.',
    },
    15: {
      taught: 'Thời tiết: sunny, rainy, windy, cold. Làm bảng thời tiết quay, nói thời tiết hôm nay.',
      homework: 'Xoay bảng thời tiết mỗi sáng, chụp ảnh một ngày con thích.',
      nextWork: 'Mang một món quần áo nhỏ (mũ, tất, găng) để học chủ đề trang phục.',
    },
  },
  'KA-03': {
    1: {
      taught: 'Làm quen với gấu bông Toby. Bài hát "Hello Toby", vẫy tay chào và tạm biệt.',
      homework: 'Bé hát "Hello Toby" cùng ba mẹ.',
      generalNote: 'Phong khóc 10 phút đầu, sau chơi xếp hình thì hòa nhập được.',
    },
    2: {
      taught: 'Màu đỏ và màu vàng. In bàn tay bằng màu nước, nhặt bóng bỏ đúng rổ.',
      homework: 'Tìm 3 đồ vật màu đỏ trong bếp.',
    },
    3: {
      taught: 'Màu xanh. Ghép ba màu thành đoàn tàu, hát "Choo choo, red and blue".',
      homework: 'Bé kể đoàn tàu của mình có những màu gì.',
    },
    4: {
      taught: 'Hình tròn, hình vuông. Đi theo vạch hình dán trên sàn, đóng dấu khoai tây.',
      homework: 'Tô hai hình trong phiếu, không cần tô kín.',
    },
    5: {
      taught: 'Số 1, 2, 3 với ngón tay. Cho thỏ ăn cà rốt theo số cô gọi.',
      homework: 'Đếm thìa khi dọn bàn ăn.',
      generalNote: 'Chi đếm được đến 10, cô giao thêm vai "trợ lý của thỏ".',
    },
    6: {
      taught: 'Bài vận động "Jump, jump, stop!". Nghe lệnh run, stop, sit, stand.',
      homework: 'Chơi "stop" với nhạc ở nhà, ba mẹ bấm dừng.',
    },
    7: {
      taught: 'Con vật: duck, cow, cat. Bắt chước tiếng kêu, đoán con vật trong hộp.',
      homework: 'Bé bắt chước một con vật, cả nhà đoán.',
    },
    9: {
      taught: 'Khuôn mặt: eyes, nose, mouth. Dán mắt mũi cho chú hề, soi gương làm mặt vui – buồn.',
      homework: 'Bé chỉ eyes, nose, mouth của em hoặc của búp bê.',
    },
    10: {
      taught: 'Câu "I am happy" và "I am sad". Nghe truyện "Toby\'s bad day", chọn mặt cảm xúc.',
      homework: 'Trước khi ngủ, bé nói hôm nay happy hay sad.',
    },
    11: {
      taught: 'Trái cây: apple, banana, orange. Chạm, ngửi, nếm thử rồi gọi tên.',
      homework: 'Chọn một loại quả ở siêu thị và gọi tên bằng tiếng Anh.',
      generalNote: 'Bảo An dị ứng dứa, lớp đã thay bằng cam. Xin nhắc cô dạy thay.',
    },
    12: {
      taught: 'Ôn màu và trái cây qua trò "đi chợ": red apple, yellow banana. Chụp ảnh sản phẩm tháng này.',
      homework: 'Bé mang "giỏ trái cây" giấy về treo ở tủ lạnh.',
      nextWork: 'Cô Giang dạy thay buổi tới, đã nhận danh sách dị ứng và tên ở nhà của các bé.',
    },
  },
  'KB-01': {
    70: {
      taught: 'Tổng duyệt bài hát chia tay, ôn lại các trò chơi cả khóa.',
      homework: 'Chọn một bức vẽ để trưng bày ngày bế giảng.',
    },
  },
  'A3-02': {
    1: {
      taught: 'Làm quen qua trò phỏng vấn chạy. Hỏi tên, tuổi, môn học yêu thích và đánh vần họ của bạn.',
      homework: 'Viết năm câu về một người bạn mới trong lớp.',
    },
    2: {
      taught: 'Một ngày của em: xem giờ, kể việc buổi sáng với always, sometimes, never.',
      homework: 'Vẽ bốn chiếc đồng hồ và ghi việc em làm vào giờ ấy.',
    },
  },
  'B5-02': {
    1: {
      taught: 'Tính cách và sở thích. Đoán bạn cùng lớp qua ba câu tự tả, có một câu bịa.',
      homework: 'Viết hồ sơ 60 từ cho trang của lớp.',
    },
    2: {
      taught: 'Thì hiện tại hoàn thành với ever và never. Khảo sát cả lớp "Have you ever…?".',
      homework: 'Hỏi ông bà năm câu và ghi lại câu trả lời bất ngờ nhất.',
    },
    3: {
      taught: 'Nghe phỏng vấn một nhà leo núi trẻ. Ghi ý chính bằng sơ đồ rồi kể lại theo cặp.',
      homework: 'Nghe lại và chép ba câu có for hoặc since.',
    },
    4: {
      taught: 'Đọc blog về tuần đầu ở trường mới. Viết lời bình có khen và có hỏi.',
      homework: 'Viết một bài blog 80 từ về lớp của em.',
    },
    5: {
      taught: 'Từ vựng về trường học. Tranh luận theo nhóm: có nên bỏ đồng phục?',
      homework: 'Ghi hai lý do của nhóm kia mà em thấy thuyết phục.',
      nextWork: 'Mang thời khóa biểu ở trường để so sánh.',
    },
  },
};
