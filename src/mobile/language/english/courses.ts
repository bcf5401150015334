/** The names and notes that the app gives to course files. */
export const courses = {
  'Ôn tập {#}': 'Review {#}',
  'Lời từ tài liệu gốc, trang {}': 'Transcript from the original document, page {}',
  'Lời từ âm thanh; tên Test đối chiếu tài liệu, trang {}':
    'Transcribed from the audio; test name checked against the document, page {}',
  'Chữ {}': 'Letter {}',
  'Giới thiệu': 'Introduction',
  '{#}. Giới thiệu': '{#}. Introduction',
  'Lời bài nghe': 'Transcript',
  'Lời bài nghe · Transcript': 'Transcript',
  'Đọc và viết {}': 'Read and write {}',
  'Test tham khảo riêng; không phát nối sang Test khác. Bài chính của buổi vẫn ở phía trên.':
    "A separate test for reference; it does not play on into another test. The session's main lesson is still above.",
  'Bài tập {#}': 'Exercise {#}',
  'Bài tập 2–5 từ cùng nguồn. Giáo trình buổi này yêu cầu Bài tập 1; chọn bài luyện thêm khi cần.':
    "Exercises 2–5 from the same source. This session's syllabus asks for Exercise 1; choose extra practice as needed.",
  'Nghe mẫu, đọc chậm theo câu bên dưới, rồi thử đọc nhanh hơn mà vẫn rõ từng từ.':
    'Listen to the model, read the sentence below slowly, then try it faster while keeping every word clear.',
  'Chưa xác định đầy đủ Test/Part của các Track này. Chọn riêng đoạn theo hướng dẫn giáo viên; không phát nối cả kho hoặc chuẩn bị cả kho như một bài.':
    'The test and part of these tracks are not fully known. Choose single tracks as your teacher advises; they are not played or prepared as one lesson.',
  'Bài nghe buổi {#}': 'Listening for session {#}',
  'Bài nghe theo phần': 'Listening by part',
  'Sách học': "Student's book",
  'Đồ nội thất': 'Furniture',
  'Sinh hoạt hằng ngày': 'Daily routines',
  'Hoạt động kỳ nghỉ': 'Holiday activities',
  'Bài học': 'Lesson',
  'Chữ {}, {} và truyện': 'Letters {}, {} and story',
  'Chữ {} và truyện': 'Letter {} and story',
  'Chữ {}, {}': 'Letters {}, {}',
  'Sách bài tập': 'Workbook',
  'Bài giảng': 'Lesson slides',
  'Tài liệu': 'Document',
  'Nghe giá tiền': 'Listening for prices',
  'Thực hành đọc và viết {}': 'Practise reading and writing {}',
  'Cùng con đọc và tìm {} trong bài trước; dùng giấy khi muốn luyện viết. Chương trình không gắn phiếu riêng cho buổi này.':
    'Read and find {} in the previous lesson with your child; use paper for writing practice. The course has no separate worksheet for this session.',
  'Phần sight words còn thiếu nguồn': 'The sight words section has no source yet',
  'Video và âm mẫu sight words của bài trước chưa có. Buổi này không có phiếu riêng; cùng giáo viên xem phần đọc câu và luyện chữ hiện có ở Buổi 68.':
    "The previous lesson's sight words video and audio are not available yet. This session has no worksheet of its own; go through the sentence reading and letter practice of Session 68 with the teacher.",
  'Thực hành đọc và viết các Sightwords bài trước':
    "Practise reading and writing the previous lesson's sight words",
  '▶ Nghe bộ từ': '▶ Listen to the words',
  'Nghe và đọc theo từng từ, rồi làm phiếu bên dưới. Tạm dừng khi cần; tải phiếu nếu muốn viết trên giấy.':
    'Listen and repeat each word, then do the worksheet below. Pause when you need to; download the sheet to write on paper.',
  'Lời từ âm thanh; tên Test đối chiếu tài liệu':
    'Transcribed from the audio; test name checked against the document',
  'Lời từ tài liệu gốc': 'Transcript from the original document',
  'Nguồn lời bài nghe không khớp bản đã đối chiếu.':
    'The transcript source does not match the reviewed version.',
  'Bản lời bài nghe không đúng định dạng đã kiểm.': 'The transcript is not in the reviewed format.',
  'Lời bài nghe đã thay đổi; cần đối chiếu lại nguồn.':
    'The transcript has changed; its source needs reviewing again.',
  'Thông tin nguồn lời bài nghe chưa được kiểm.': "The transcript's source details have not been reviewed.",
  'Lời không khớp bài nghe đã chọn.': 'The transcript does not match the chosen recording.',
  'Lời giới thiệu không phải một phần bài tập.': 'The introduction is not part of an exercise.',
  'Lời không khớp phần nghe đã chọn.': 'The transcript does not match the chosen part.',
  'Chưa xác định được lời bài nghe trong tài liệu gốc.':
    'The transcript could not be located in the original document.',
  'Chưa kiểm tra được tệp. Mở trang qua HTTPS rồi thử lại.':
    'The file could not be checked. Open the page over HTTPS and try again.',
  'Lời bài nghe không khớp bản đã đối chiếu.': 'The transcript does not match the reviewed version.',
  'Số trang lời bài nghe không khớp nguồn đã kiểm.':
    "The transcript's page count does not match the reviewed source.",
  'Dòng chỉnh sửa nguồn bị lặp.': 'A correction to the source appears twice.',
  'Chưa đối chiếu được dòng chỉnh sửa trong lời gốc.':
    'A correction could not be matched in the original transcript.',
  'Chưa tìm thấy lời bài nghe.': 'No transcript was found.',
  'Lời bài nghe không khớp phạm vi đã kiểm.': 'The transcript does not match the reviewed range.',
  'Nội dung lời bài nghe khác bản đã đối chiếu.': "The transcript's text differs from the reviewed version.",
  'Bài học theo giáo trình': 'Syllabus lessons',
  'Quần áo': 'Clothes',
  'Luyện thêm': 'Extra practice',
  'Đồ vật thường ngày': 'Everyday objects',
  'Phiếu luyện từ': 'Vocabulary worksheet',
  'Sách đầy đủ': 'Complete book',
  'Đồ dùng lớp học': 'Classroom objects',
  'Phiếu tô màu': 'Colouring sheet',
  'Sổ chữ cái ABC': 'ABC letter book',
  'Bản in': 'Printable',
  'Mở phần {}': 'Open the {} section',
  'Mở phần luyện chữ': 'Open letter practice',
  'Buổi 68': 'Session 68',
  'Lời đối chiếu nguồn, {}': 'Transcript checked against the source, {}',
};
