import { distinct, isLive, type WeekView } from './view';

const CODES_NAMED = 4;
const LOWEST_BAR = 10;

/** The four numbers above the table. A week that is not known has none, which is not the same as 0. */
export function figures(view: WeekView) {
  const { page, rules, days, today, visible, isForStaff } = view;
  const isKnown = !view.isLoading && !page.state.schedError;
  const figure = (label: string, value: number | string, unit: string, note: string | false) =>
    isKnown ? { label, value, unit, note: note || '' } : { label, value: '—', unit: '', note: '' };
  const held = visible.filter(isLive);
  const heldOn = (day: string) => held.filter(({ date }) => date === day).length;
  const cancelled = visible.length - held.length;
  const codes = distinct(held.map(({ classId }) => classId));
  const teachers = distinct(held.map(({ staffUid }) => staffUid)).length;
  const busiest = Math.max(1, ...days.map(heldOn));
  return {
    clock: figure(
      'Buổi trong khoảng đang xem',
      held.length,
      'buổi',
      cancelled > 0 && `Chưa tính ${cancelled} buổi đã nghỉ`,
    ),
    classes: figure(
      'Lớp có buổi',
      codes.length,
      'lớp',
      codes.slice(0, CODES_NAMED).join(' · ') + (codes.length > CODES_NAMED ? ' …' : ''),
    ),
    people: isForStaff
      ? figure('Giáo viên đứng lớp', teachers, 'người', teachers > 0 && `${heldOn(today)} buổi hôm nay`)
      : {
          ...figure('Buổi hôm nay', heldOn(today), 'buổi', ''),
          note: days.includes(today) ? '' : 'Hôm nay ngoài khoảng đang xem',
        },
    swap: figure(
      'Nghỉ / học bù',
      `${cancelled} / ${held.filter(rules.isMakeup).length}`,
      '',
      'Buổi đã nghỉ / buổi bù còn hiệu lực',
    ),
    strip: !isKnown
      ? null
      : {
          label: `Số buổi theo ngày: ${days.map((day) => `${rules.dayShort(day)} ${heldOn(day)}`).join(', ')}`,
          bars: days.map((day) => ({
            height: Math.max(LOWEST_BAR, Math.round((100 * heldOn(day)) / busiest)),
            title: `${rules.dayShort(day)}: ${heldOn(day)} buổi`,
            isToday: day === today,
          })),
        },
  };
}
