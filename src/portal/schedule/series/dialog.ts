import { entryOf } from '../../../common/record';
import { dotted } from '../../../common/words';
import { onTick } from '../../kit/form';
import { notice } from '../../kit/notice';
import type { Dialogs, Portal } from '../../portal';
import { boundFields, catalogMaxOf, classCode, classSuggestions, roomFields, teacherField } from '../draft';
import {
  type Field,
  isCreated,
  learnerWarning,
  type PlannedDate,
  type Preview,
  type Series,
  tallyOf,
} from './plan';

export const dialogs: Dialogs<'series'> = {
  series: {
    title: 'Tạo lịch lặp theo tuần',
    lead: 'Chọn lớp, thứ, giờ, khoảng ngày và buổi nội dung bắt đầu. Xem trước từng ngày rồi mới tạo.',
    size: 'l',
    kicker: 'Lịch học',
  },
};

const mondayToSunday = [1, 2, 3, 4, 5, 6, 0];

export const shows = (page: Portal): boolean => page.state.modal === 'series';

export function bindings(page: Portal) {
  const { ser } = page.state;
  return { seriesForm: ser && formOf(page, ser) };
}

function formOf(page: Portal, series: Series) {
  const { draft, weekdays, preview } = series;
  const change = (name: Field, value: string) =>
    page.serPatch((now) => ({ draft: { ...now.draft, [name]: value } }));
  const fields = boundFields(draft, change);
  const classId = classCode(draft.classId);
  const max = catalogMaxOf(page, classId);
  const dates = preview ? tallyOf(series, preview).wanted.map(({ date }) => date) : [];
  return {
    fields,
    classes: classSuggestions(page),
    weekdays: mondayToSunday.map((day) => ({
      label: day === 0 ? 'CN' : `T${day + 1}`,
      isChosen: weekdays.includes(day),
      toggle() {
        page.markEdited();
        page.serPatch(({ weekdays: chosen }) => ({
          weekdays: chosen.includes(day) ? chosen.filter((other) => other !== day) : [...chosen, day],
        }));
      },
    })),
    teacher: teacherField(page, draft.staffUid, (uid) => change('staffUid', uid)),
    room: roomFields(page, 'ser', classId, fields.room),
    availability: page.availNote(draft.staffUid, dates, draft.start, draft.end),
    contentHint: max
      ? `Khóa của lớp có ${max} buổi theo mục lục — số nội dung đánh liên tiếp từ buổi bắt đầu, vượt mục lục sẽ báo từng buổi.`
      : 'Chọn buổi nội dung bắt đầu (số buổi theo lộ trình). Hệ thống không tự suy từ lịch cũ.',
    error: series.error,
    isCreating: page.state.serBusy,
    busy: page.state.serBusy || series.isReading,
    askPreview: () => page.serPreview(),
    preview: preview && previewOf(page, series, preview),
  };
}

function previewOf(page: Portal, series: Series, preview: Preview) {
  const { serBusy } = page.state;
  const { wanted, open, blocked, warned } = tallyOf(series, preview);
  const counted = `${wanted.length} buổi sẽ tạo · ${preview.dates.length - wanted.length} ngày bỏ`;
  const label = Object.keys(series.results).length > 0 ? 'Tạo tiếp' : `Xác nhận tạo ${wanted.length} buổi`;
  return {
    summary: blocked > 0 ? `${counted} · ${blocked} ngày còn xung đột / lỗi — chưa tạo được` : counted,
    isCapped: preview.capped,
    rows: preview.dates.map((planned) => {
      const { date, skip, value, contentSessionNo } = planned;
      const result = entryOf(series.results, date);
      const { slot, no } = result?.ok ? result : { slot: value?.slot, no: contentSessionNo };
      const lesson = no === null ? '—' : `Buổi ${no}`;
      return {
        date,
        line: dotted(globalThis.OEScheduleOps?.dayLabel(date), slot, lesson),
        ...stateOf(series, planned),
        warning: skip ? '' : learnerWarning(preview, date),
        toggleLabel: isCreated(series, date) ? '' : skip ? 'Dùng lại ngày này' : 'Bỏ ngày này',
        toggle: () => page.serToggleSkip(date),
      };
    }),
    learners: preview.dates.some(({ value }) => value) ? learnerLine(preview, warned) : null,
    hasWarnings: warned > 0,
    ackStudents: preview.ackStudents,
    acknowledge: onTick((isTicked) => page.serAcknowledge(isTicked)),
    notice: series.notice ? notice(series.notice, open.length > 0 ? 'warn' : 'ok') : null,
    createLabel: serBusy ? 'Đang tạo…' : label,
    isOff: serBusy || series.isReading || blocked > 0 || wanted.length === 0,
    create: () => page.serCreate(),
  };
}

function stateOf({ results }: Series, { date, skip, error, conflictText }: PlannedDate) {
  const result = entryOf(results, date);
  if (skip) return { state: 'Bỏ ngày này', tone: '' };
  if (result?.ok) return { state: result.replay ? 'Đã có (không tạo lại)' : 'Đã tạo', tone: 'ok' };
  const trouble = error || conflictText || result?.reason;
  return trouble ? { state: trouble, tone: 'danger' } : { state: 'Sẵn sàng', tone: '' };
}

function learnerLine({ learners, learnersError }: Preview, warned: number) {
  if (learnersError) return { text: learnersError, tone: 'danger' };
  if (!learners) return { text: 'Đang kiểm lịch học viên của lớp ở mọi ngày đã chọn…', tone: '' };
  return warned > 0
    ? {
        text: `${warned} ngày có học viên trùng giờ với lớp khác hoặc phòng cần đối chiếu (đọc lại lúc tạo).`,
        tone: 'warn',
      }
    : {
        text: 'Không thấy học viên nào của lớp trùng giờ với lớp khác ở các ngày đã chọn (theo lịch hiện có; kiểm lại lúc tạo).',
        tone: '',
      };
}
