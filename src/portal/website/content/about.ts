/**
 * The milestones are a learner's, not the centre's: founding year and figures wait until the centre has confirmed them.
 */
export const ABOUT_BASE = {
  image: '',
  milestones: [
    { year: '4 tuổi', text: 'Chào cô bằng “Hello!”, hát trọn bài hát đầu tiên.' },
    { year: '6 tuổi', text: 'Tự đọc một truyện tranh, rồi kể lại cho ông bà.' },
    { year: '9 tuổi', text: 'Hỏi “Why?” trước cả lớp và đi tìm câu trả lời.' },
    { year: '12 tuổi', text: 'Viết một trang nêu ý kiến của mình, có lý lẽ.' },
  ],
  valuesTitle: 'Ba điều lớp nào cũng giữ',
  valuesBody: 'Sách và bài tập có thể đổi theo độ tuổi. Cách chúng tôi cư xử với người học thì không.',
  values: [
    {
      title: 'Nói hết câu rồi mới sửa',
      body: 'Thầy cô đợi em nói xong, rồi chọn một lỗi đáng sửa nhất. Sửa quá nhiều, em sẽ thôi nói.',
    },
    {
      title: 'Vừa sức, không học đuổi',
      body: 'Các bạn cùng lớp gần tuổi nhau, còn bắt đầu từ cấp nào là do bài kiểm tra. Chậm một cấp mà chắc vẫn hơn.',
    },
    {
      title: 'Nói thật với gia đình',
      body: 'Em tiến bộ thì nói rõ tiến ở đâu. Em chững lại thì báo sớm, kèm việc có thể làm ngay.',
    },
  ],
  ctaTitle: 'Muốn đến xem tận nơi?',
  ctaBody: 'Tìm cơ sở tiện đường đón con nhất.',
};
