/** What is said of the AI coach and of partner schools depends on what the centre has confirmed. */
export const ECO_BASE = {
  eyebrow: 'The Quilo Ecosystem',
  title: 'Lớp, nhà và trường cùng giúp con',
  lead: 'Một tuần con ở lớp vài giờ, phần còn lại là ở nhà và ở trường. Hệ sinh thái Quilo nối những nơi ấy lại, để điều con học buổi tối giúp được con sáng hôm sau.',
  pillars: [
    {
      tag: 'RVK',
      title: 'Báo cáo viết cho ba mẹ',
      body: 'Giáo viên ghi lại việc con làm được trong lớp, theo sáu trục từ phát âm đến chuyên cần. Từ những ghi chép ấy, ba mẹ nhận một báo cáo có biểu đồ, lời nhận xét và việc nên làm ở nhà.',
    },
    {
      tag: 'STEM',
      title: 'Làm xong, kể lại bằng tiếng Anh',
      body: 'Gấp thuyền, trồng đậu, đo bóng nắng: các em làm thật, gặp trục trặc thật, nên có chuyện để nói. Chương trình STEM riêng đang được xây dựng.',
    },
    { tag: 'AI', title: 'Quilo AI Coach', body: '' },
    { tag: 'SCHOOL', title: 'Quilo in School', body: '' },
  ],
  ctaTitle: 'Bắt đầu từ một buổi học',
  ctaBody: 'Con thử một giờ trong lớp, ba mẹ xem cách giáo viên ghi nhận xét.',
  ctaLabel: 'Đăng ký học thử',
  facts: {
    rvk: '6 trục năng lực | mỗi trục có lời giải thích bằng tiếng Việt\nTrên cổng học viên | xem lại được các báo cáo trước',
    stem: 'Trong lớp Quilo | dự án nhỏ theo chủ đề của từng cấp\nKhóa STEM riêng | đang xây dựng, chưa nhận học viên',
    ai: 'Đang xây dựng | chưa mở cho học viên\nKhi mở lớp | cổng học viên sẽ có thông báo',
  },
};
