/** Shows who will get a material before it is published, and stops what may not be. */
import type { PublishAnswer } from '../../../provider/contract';
import type { ClassRecord, Material, ProgramId } from '../../../records';
import { onTick } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import type { Portal } from '../../portal';
import { storedMaterial } from '../stored';
import { course, isRecordGone, type MaterialRow, recordOf, showsView } from './records';

export const state = {
  /** What the button does. It stays when the record, read again, shows that a colleague or a lost try has done it. */
  r4Publishes: true,
  /** The administrator vouches for the right to hand out a file of the source library. */
  r4Rights: false,
};

export const shows = showsView('pub');

/** Where it can't be counted, the recipients are named without a number. */
const audience = keyedLoad({
  ask: (data, { classId }: { id: Material['id']; classId: ClassRecord['code'] }) =>
    data.classAudience(classId),
  failure: () => 'failed',
});

export function updated(page: Portal): void {
  const { id = '', classId } = recordOf(page, page.state.r4MatId) ?? {};
  audience(page).want(classId ? { id, classId } : null);
}

export const methods = {
  r4OpenPub(this: Portal, r4MatId: Material['id'], programId: ProgramId): void {
    audience(this).forget();
    // What an earlier visit read of the record may name other recipients.
    course(this).forget();
    this.r4Open(programId, 'pub', { r4MatId, r4Publishes: true, r4Rights: false });
  },
};

function outcomeOf({ unchanged }: PublishAnswer, on: boolean): string {
  if (unchanged) return 'Trạng thái đã đúng — không ghi lại.';
  return on ? 'Đã phát hành.' : 'Đã rút về nháp. Học viên, phụ huynh không mở được nữa.';
}

/** What decides who gets a material. */
const recipientsOf = ({ kind, classId, studentUid, isTemplate }: MaterialRow): string =>
  JSON.stringify([kind, classId, studentUid, isTemplate]);

async function confirm(page: Portal, record: MaterialRow): Promise<void> {
  const { id } = record;
  const { r4Publishes: on, r4Rights: rightsChecked } = page.state;
  const answer = await page.r4Write(
    async (data) => {
      const stored = on && (await storedMaterial(data, id));
      if (stored && recipientsOf(stored) !== recipientsOf(record))
        throw new Error('Người khác vừa đổi người nhận của tài liệu này. Kiểm lại rồi phát hành.');
      return data.publishMaterial(id, on, { rightsChecked });
    },
    (written) => outcomeOf(written, on),
  );
  if (!answer) return;
  page.tellStore(outcomeOf(answer, on));
  page.r4OpenMat(id, true);
}

function checkOf(page: Portal, record: MaterialRow) {
  const title = page.matTitle(record);
  if (!page.state.r4Publishes)
    return {
      heading: `Rút “${title}” về nháp?`,
      lines: ['Người đang xem sẽ mất quyền mở tệp ngay khi rút (tệp đã tải về máy của họ không bị xoá).'],
      blockers: '',
      needsRights: false,
    };
  const scope = globalThis.OER4?.publishScope(record, audience(page).answer);
  return {
    heading: `Phát hành “${title}” tới:`,
    lines: scope?.lines ?? [],
    blockers: scope?.blockers.join(' ') ?? '',
    needsRights: scope?.needsRights === true,
  };
}

export function bindings(page: Portal) {
  const { r4MatId, r4Publishes, r4Rights, r4Write: busy } = page.state;
  const record = recordOf(page, r4MatId);
  const check = record ? checkOf(page, record) : null;
  const isOff =
    !check || busy || course(page).busy || check.blockers !== '' || (check.needsRights && !r4Rights);
  return {
    recipientCheck: {
      check,
      isGone: isRecordGone(page),
      hasRights: r4Rights,
      vouch: onTick((isTicked) => page.setState({ r4Rights: isTicked })),
      label: r4Publishes ? 'Xác nhận phát hành' : 'Rút về nháp',
      busy,
      isOff,
      confirm: () => record && !isOff && confirm(page, record),
    },
  };
}
