import type { WebsiteCampus } from '../../../rules/website/content/set';
import { campuses } from '../../../rules/website/facts/centre';
import { kids, mint, navy, sun, type Tone } from './tones';

const details: Readonly<Record<string, Tone & { readonly rooms: string }>> = {
  cg: { rooms: 'Phòng học theo độ tuổi · góc đọc truyện · chỗ ngồi chờ', ...mint },
  hbt: { rooms: 'Phòng học · phòng luyện nói · chỗ ngồi chờ', ...kids },
  q1: { rooms: 'Phòng học · phòng thi thử · quầy học vụ', ...navy },
  td: { rooms: 'Phòng học · góc đọc truyện · sân để xe', ...sun },
};

/** Where the editor starts from. Visitors see of these only what the centre has confirmed. */
export const CAMPUSES: readonly WebsiteCampus[] = campuses.map((campus) => ({
  rooms: '',
  open: '8:00 – 21:00 mỗi ngày',
  ...campus,
  ...details[campus.key],
}));

export const CONTACTPAGE_BASE = { altKicker: 'Kênh khác', altTitle: 'Không thích điền form?' };

/** Times at which a visit may be booked. */
export const SLOTS = ['09:00', '10:30', '14:00', '15:30', '18:00', '19:30'] as const;
