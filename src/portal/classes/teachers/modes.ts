/** The three ways in which a class's teachers change: whom each asks for, and what its date means. */
export const modes = {
  replace: {
    mode: 'replace',
    label: 'Thay giáo viên',
    leaving: 'Giáo viên được thay',
    coming: 'Giáo viên nhận',
    date: 'Buổi từ 00:00 ngày này (giờ Việt Nam) chuyển sang người nhận; buổi trước đó giữ người cũ. Người cũ mất quyền với lớp, người nhận có quyền đúng mốc đó.',
  },
  coteach: {
    mode: 'coteach',
    label: 'Thêm đồng giảng',
    leaving: '',
    coming: 'Giáo viên đồng giảng',
    date: 'Người đồng giảng có quyền với lớp từ 00:00 ngày này (giờ Việt Nam). Không buổi nào đổi người dạy; giáo viên hiện tại giữ nguyên quyền.',
  },
  remove: {
    mode: 'remove',
    label: 'Gỡ đồng giảng',
    leaving: 'Đồng giảng cần gỡ',
    coming: '',
    date: 'Khoảng đồng giảng kết thúc lúc 00:00 ngày này (giờ Việt Nam); từ đó người này mất quyền với lớp. Buổi còn gán cho người này từ ngày đó phải đổi trước.',
  },
} as const;

/** The option for records that belong to no session; the empty one means that nothing is chosen yet. */
export const NO_SESSION = '/none';
