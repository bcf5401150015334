/**
 * Sets out the privacy policy as a title, a lead and ten sections, each a heading `h` with one
 * paragraph `p`, in reading order. The sentences are promises to families, so a change in what is
 * stored, who may see it or where it is kept has to be matched here. Ages matter: under 16 a
 * parent or guardian must agree, and from 7 the child is asked as well, so at 8 both apply and at
 * 5 only the first. The section on sharing counts three cases, and a further recipient would
 * change that number as well as the list.
 */
export const privacy = {
  title: 'Chính sách bảo mật',
  lead: 'Phần lớn học viên Quilo là trẻ em. Trang này cho biết trung tâm giữ thông tin gì của con và gia đình, dùng vào việc gì, ai được xem và ba mẹ có quyền gì.',
  sections: [
    {
      h: 'Chúng tôi giữ những gì',
      p: 'Về học viên: họ tên, ngày sinh, giới tính, lớp, điểm danh, bài làm, nhận xét của giáo viên, báo cáo và chứng nhận. Về phụ huynh: họ tên, địa chỉ, số điện thoại, email và người cần gọi khi khẩn cấp. Nếu gia đình báo con bị dị ứng hoặc có điều cần lưu ý về sức khỏe, giáo viên của lớp được biết để chăm sóc con.',
    },
    {
      h: 'Dùng vào việc gì',
      p: 'Để xếp đúng lớp, dạy học, báo cho gia đình biết con học ra sao, cấp chứng nhận và liên lạc khi có việc. Quilo không bán thông tin của học viên và không dùng thông tin ấy để quảng cáo.',
    },
    {
      h: 'Khi học viên là trẻ em',
      p: 'Trung tâm lập hồ sơ cho học viên dưới 16 tuổi khi ba mẹ hoặc người giám hộ đã đồng ý. Con từ đủ 7 tuổi được nghe giải thích bằng lời dễ hiểu và được hỏi ý kiến. Nếu con và ba mẹ chưa cùng ý, chúng tôi chọn cách giữ kín thông tin của con hơn.',
    },
    {
      h: 'Ai được xem',
      p: 'Giáo viên xem học viên của lớp mình. Phụ huynh xem hồ sơ của con mình, học viên xem hồ sơ của chính mình. Nhân viên quản trị chỉ mở hồ sơ khi công việc cần; hệ thống ghi lại ai đã thay đổi gì.',
    },
    {
      h: 'Hình ảnh và giọng nói của con',
      p: 'Ảnh, video và bài ghi âm con nộp chỉ dùng để chấm và nhận xét. Muốn đăng hình hoặc giọng nói của con lên website hay mạng xã hội, Quilo xin phép gia đình bằng văn bản cho từng lần đăng. Ba mẹ đổi ý lúc nào, chúng tôi gỡ xuống lúc đó.',
    },
    {
      h: 'Khi cần chia sẻ với bên khác',
      p: 'Có ba trường hợp: đơn vị lưu trữ dữ liệu theo hợp đồng với trung tâm, đơn vị tổ chức kỳ thi mà gia đình đã đăng ký, và cơ quan nhà nước có yêu cầu đúng luật. Mỗi bên chỉ nhận phần cần thiết. Máy chủ lưu trữ có thể đặt ngoài Việt Nam; khi đó trung tâm thực hiện các thủ tục mà pháp luật quy định.',
    },
    {
      h: 'Giữ trong bao lâu',
      p: 'Hồ sơ được giữ trong suốt thời gian con học. Khi con thôi học, trung tâm chỉ giữ phần còn cần để xác nhận chứng nhận, lưu chứng từ thu phí hoặc giải quyết khiếu nại, theo thời hạn luật định. Phần còn lại được xóa hoặc ẩn danh để không ai nhận ra con.',
    },
    {
      h: 'Giữ an toàn và khi có sự cố',
      p: 'Mỗi người dùng một tài khoản riêng và chỉ mở được phần thuộc quyền của mình. Nếu thông tin bị lộ, Quilo báo cho cơ quan chức năng và gia đình liên quan: điều gì đã lộ, chúng tôi đang làm gì và ba mẹ nên làm gì.',
    },
    {
      h: 'Trên website và thiết bị của bạn',
      p: 'Website không đặt cookie quảng cáo. Cổng học viên lưu trạng thái đăng nhập trên thiết bị để lần sau mở nhanh hơn; trên máy dùng chung, hãy đăng xuất khi học xong. Biểu mẫu nào chưa có nút gửi thì không gửi thông tin đi đâu.',
    },
    {
      h: 'Quyền của gia đình',
      p: 'Ba mẹ và học viên có thể xem, sửa, xin bản sao, rút lại sự đồng ý hoặc yêu cầu xóa thông tin. Hãy nói với học vụ tại cơ sở con học; chúng tôi kiểm tra đúng người yêu cầu rồi mới thực hiện. Nếu chưa hài lòng với cách xử lý, gia đình có quyền khiếu nại tới cơ quan nhà nước về bảo vệ dữ liệu cá nhân.',
    },
  ],
};
