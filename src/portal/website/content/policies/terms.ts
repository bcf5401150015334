/**
 * Sets out the study terms in the same shape as `privacy`: a title, a lead and ten sections of
 * heading and paragraph. Where a learner's registration form is more specific, the form prevails,
 * and make-up lessons for a learner's own absence are left to it; a lesson cancelled by the centre
 * is made up in any case. The age limit differs from the one in `privacy`: a learner of 17 needs a
 * guardian's signature here, though the consent rule there stops at 16. The last section keeps
 * changes that disadvantage learners away from courses already paid for.
 */
export const terms = {
  title: 'Điều khoản học tập',
  lead: 'Đây là những điều Quilo, học viên và gia đình thống nhất với nhau trong thời gian học. Chỗ nào phiếu đăng ký của học viên ghi cụ thể hơn thì theo phiếu đăng ký.',
  sections: [
    {
      h: 'Đăng ký học',
      p: 'Học viên dưới 18 tuổi cần ba mẹ hoặc người giám hộ ký phiếu đăng ký. Người ký cho biết ai được đón con, số điện thoại gọi được trong giờ học và điều giáo viên cần lưu ý để chăm sóc con.',
    },
    {
      h: 'Xếp lớp và lên cấp',
      p: 'Bài kiểm tra đầu vào quyết định cấp bắt đầu. Cuối mỗi cấp, học viên làm bài kiểm tra và giáo viên đề nghị bước tiếp theo. Nếu con chưa sẵn sàng, gia đình được nghe lý do và cùng chọn ôn thêm hoặc học lại.',
    },
    {
      h: 'Lịch học',
      p: 'Lịch của lớp nằm trên cổng học viên. Khi phải đổi giờ, phòng hoặc giáo viên, trung tâm báo cho gia đình và sửa lịch trên cổng. Buổi học do trung tâm hủy sẽ được dạy bù.',
    },
    {
      h: 'Khi học viên vắng mặt',
      p: 'Gia đình báo vắng trước giờ vào lớp để giáo viên không phải lo tìm con. Nội dung buổi học và bài về nhà được đưa lên cổng. Việc học bù cho buổi học viên vắng thực hiện theo phiếu đăng ký của khóa.',
    },
    {
      h: 'Học phí, bảo lưu và hoàn phí',
      p: 'Gia đình nhận bằng văn bản mức phí, hạn đóng, điều kiện bảo lưu và cách tính hoàn phí trước khi đóng tiền. Quilo không thu khoản nào ngoài văn bản đó. Mỗi lần đóng đều có phiếu thu.',
    },
    {
      h: 'Đón trả và an toàn',
      p: 'Trẻ chưa được phép tự về chỉ rời cơ sở cùng người có tên trong phiếu đăng ký. Khi nhờ người khác đón, ba mẹ báo trước cho học vụ. Khi con ốm hoặc bị thương, nhân viên sơ cứu, ở bên con và gọi gia đình ngay.',
    },
    {
      h: 'Cư xử trong lớp',
      p: 'Ở Quilo, không ai được đánh, mắng nhiếc hay làm trẻ xấu hổ. Học viên không bắt nạt bạn và không quay phim, chụp ảnh người khác khi chưa được phép. Chuyện nghiêm trọng được trao đổi riêng với gia đình, và các em được nói phần của mình trước khi có quyết định.',
    },
    {
      h: 'Tài khoản cổng học viên',
      p: 'Mỗi tài khoản dành cho một người. Ba mẹ giữ mật khẩu giúp con nhỏ và báo học vụ khi nghi có người khác đăng nhập. Bài nộp phải do học viên tự làm; được ai hoặc công cụ nào giúp thì ghi rõ.',
    },
    {
      h: 'Học liệu và bài làm',
      p: 'Sách, phiếu bài tập, bài nghe và video của khóa dành cho việc học của học viên, không đăng lại hay bán. Bài làm thuộc về người làm ra nó. Trước khi trưng bày hoặc đăng bài của con, trung tâm xin phép gia đình.',
    },
    {
      h: 'Góp ý và thay đổi điều khoản',
      p: 'Có điều chưa ổn, hãy nói với giáo viên chủ nhiệm hoặc quản lý cơ sở; gia đình cũng có thể nhờ cơ quan bảo vệ người tiêu dùng. Khi điều khoản thay đổi, trung tâm báo cho gia đình đang học và ghi ngày mới ở đầu trang. Thay đổi bất lợi cho học viên không áp dụng với khóa đã đóng phí.',
    },
  ],
};
