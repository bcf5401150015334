/*
 * Lists the teacher cards by role, each built from the shared `drawn` fields, its own text and
 * picture, and the colours of a tone.
 */
import type { TeacherCard } from '../../../rules/website/content/set';
import { mint, navy, sun, teal } from './tones';

/** Drawn stand-ins without a name until the centre publishes its own teachers. */
const drawn = { name: '', credit: '', href: '', illustrative: true };

/**
 * `drawn` is spread first so that a card can replace its empty `name` or its `illustrative` flag
 * with a field written further down.
 */
export const TEACHERS: readonly TeacherCard[] = [
  {
    ...drawn,
    key: 't1',
    role: 'Giáo viên chủ nhiệm',
    bio: 'Giữ nhịp lớp, viết nhận xét sau mỗi buổi.',
    image: './assets/images/teacher-class.svg',
    ...mint,
  },
  {
    ...drawn,
    key: 't2',
    role: 'Giáo viên bản ngữ',
    bio: 'Sửa phát âm, mở chuyện để cả lớp cùng nói.',
    image: './assets/images/teacher-native.svg',
    ...navy,
  },
  {
    ...drawn,
    key: 't3',
    role: 'Giáo viên IELTS',
    bio: 'Chấm từng đoạn viết, chỉ đúng lỗi kéo điểm.',
    image: './assets/images/teacher-ielts.svg',
    ...sun,
  },
  {
    ...drawn,
    key: 't4',
    role: 'Trợ giảng',
    bio: 'Kèm nhóm nhỏ, ôn lại phần con bỏ lỡ.',
    image: './assets/images/teacher-assistant.svg',
    ...teal,
  },
];
