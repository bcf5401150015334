/** The wizard's writes, in their order: the class, its capacity, each session. None is undone when a later one fails. */
import { isUnsure, unconfirmed } from '../../../common/outcome';
import { text } from '../../../common/text';
import type { ClassRow, DataOperations } from '../../../provider/contract';
import { classIdOf } from '../../frame/rights/class-rows';
import type { Attempt } from '../../kit/save';
import type { Portal } from '../../portal';
import { placeOf } from '../words';
import { datesLeft, type Ledger, type PlannedDate, type Wizard } from './draft';

type Place = ReturnType<typeof placeOf> | null;

export async function commit(
  page: Portal,
  data: DataOperations,
  wz: Wizard,
  { opId, still }: Attempt,
): Promise<Ledger> {
  const chosen = page.pkChosen('wz');
  const place = chosen && placeOf(chosen);
  const capacity = wz.capacity.trim() ? 'todo' : 'skip';
  let led: Ledger = wz.led ?? { created: false, classErr: '', capacity, capErr: '', sessions: {} };
  const note = (changed: Partial<Ledger>) => {
    led = { ...led, ...changed };
    if (still()) page.wzPatch({ led });
  };

  note({});
  if (!led.created) {
    const classErr = await createClass(page, data, wz, place);
    note({ created: !classErr, classErr });
    if (classErr) return led;
  }
  if (still() && (led.capacity === 'todo' || led.capacity === 'fail')) {
    try {
      // What the first try has stored may have been changed since, and its id would leave that.
      const capacityId = led.capacity === 'todo' ? `${wz.key}_cap` : opId;
      await data.setClassCapacity(wz.code, Number(wz.capacity), { opId: capacityId });
      note({ capacity: 'ok', capErr: '' });
    } catch (error) {
      note({ capacity: 'fail', capErr: wordsOf(page, error, 'Không lưu được sức chứa.') });
    }
  }
  for (const row of datesLeft(wz)) {
    // Whoever has signed in meanwhile must not write the rest in their name.
    if (!still()) break;
    const outcome = await createSession(page, data, wz, place, row);
    note({ sessions: { ...led.sessions, [row.date]: outcome } });
  }
  return led;
}

/** Each step ends in words of its own here, so a lost answer still has to be told from a refusal. */
const wordsOf = (page: Portal, error: unknown, fallback: string): string =>
  page.staffOpNotice(isUnsure(error) ? unconfirmed(error) : error, fallback);

/** Answers why the class does not stand, or nothing. An earlier try may have made it, with its answer lost. */
async function createClass(page: Portal, data: DataOperations, wz: Wizard, place: Place): Promise<string> {
  const { code, programId, staffUid, key: createKey } = wz;
  try {
    const where = place ? { room: place.room, place } : { room: '' };
    await data.createClass({
      code,
      programId,
      staffUid,
      sched: '',
      status: 'recruiting',
      createKey,
      ...where,
    });
    return '';
  } catch (error) {
    const found = (await data.classesByIds([code]).catch(() => [])).find((row) => classIdOf(row) === code);
    if (!found) return wordsOf(page, error, 'Không lưu được lớp.');
    if (found.createKey !== createKey)
      return `Mã lớp ${code} đã tồn tại (không phải lớp vừa tạo) — chọn mã khác.`;
    return isAsPlanned(found, wz, place)
      ? ''
      : `Lớp ${code} mang khóa của thao tác này nhưng nội dung khác (chương trình / GV / phòng) — không coi là đã tạo; kiểm tra lớp trước khi thử lại.`;
  }
}

function isAsPlanned({ programId, roomId, staffUids = [] }: ClassRow, wz: Wizard, place: Place): boolean {
  const hasTeacher = wz.staffUid ? staffUids.includes(wz.staffUid) : staffUids.length === 0;
  return programId === wz.programId && text(roomId) === text(place?.roomId) && hasTeacher;
}

async function createSession(
  page: Portal,
  data: DataOperations,
  { code, start, end, staffUid, key, ack, stu }: Wizard,
  place: Place,
  { date, contentSessionNo }: PlannedDate,
): Promise<Ledger['sessions'][string]> {
  const rules = globalThis.OEScheduleOps;
  try {
    const { idempotent } = await data.sessionCreate({
      classId: code,
      date,
      start,
      end,
      staffUid,
      room: '',
      contentSessionNo,
      seriesId: key,
      opId: rules?.seriesOpId(key, date),
      ackClash: ack ? text(stu[date]?.key) : '',
      ...(place && { roomId: place.roomId, campusId: place.campusId }),
    });
    return { ok: true, replay: idempotent };
  } catch (error) {
    const reason = page.clashOf(error)
      ? 'Cảnh báo học viên hoặc phòng đã đổi — đối chiếu lại cảnh báo trước khi thử lại.'
      : rules?.errorText(error);
    return { ok: false, reason };
  }
}
