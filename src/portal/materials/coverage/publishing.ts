/** Shows who will get a material before it is published, and stops what may not be. */
import type { PublishAnswer } from '../../../provider/contract';
import type { ClassRecord, Material } from '../../../records';
import { onTick } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import type { Portal } from '../../portal';
import { course, isRecordGone, type MaterialRow, recordOf, showsView } from './records';

interface State {
  /**
   * The record as the administrator has read it. Its status says what the button does, and stays when a colleague or a
   * lost try has done that.
   */
  readonly r4Asked: MaterialRow | null;
  /** The administrator vouches for the right to hand out a file of the source library. */
  readonly r4Rights: boolean;
}

export const state: State = { r4Asked: null, r4Rights: false };

const publishes = ({ state: { r4Asked } }: Portal) => r4Asked?.status !== 'published';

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
  r4OpenPub(this: Portal, row: MaterialRow): void {
    audience(this).forget();
    // What an earlier visit read of the record may name other recipients.
    course(this).forget();
    this.r4Open(row.programId ?? '', 'pub', { r4MatId: row.id, r4Asked: row, r4Rights: false });
  },
};

function outcomeOf({ unchanged }: PublishAnswer, on: boolean): string {
  if (unchanged) return 'Trạng thái đã đúng — không ghi lại.';
  return on ? 'Đã phát hành.' : 'Đã rút về nháp. Học viên, phụ huynh không mở được nữa.';
}

async function confirm(page: Portal, asked: MaterialRow): Promise<void> {
  const { id, status } = asked;
  const { r4Rights: rightsChecked } = page.state;
  const on = publishes(page);
  const wanted = { status: on ? 'published' : 'draft' } as const;
  const answer = await page.r4Write(
    (data) => data.publishMaterial(id, on, { rightsChecked }),
    (written) => {
      page.patchMaterial(id, wanted);
      return outcomeOf(written, on);
    },
    async (data) => {
      const changes = await page.materialChanges(data, asked, wanted);
      const stored = recordOf(page, id);
      // Nobody vouches for what they have not seen.
      if (stored && changes.length > 0) page.setState({ r4Asked: { ...stored, status }, r4Rights: false });
      return changes;
    },
  );
  if (!answer) return;
  page.tellStore(outcomeOf(answer, on));
  page.r4OpenMat(id, true);
}

function checkOf(page: Portal, record: MaterialRow) {
  const title = page.matTitle(record);
  if (!publishes(page))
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
  const { r4MatId, r4Asked, r4Rights, r4Write: busy } = page.state;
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
      label: publishes(page) ? 'Xác nhận phát hành' : 'Rút về nháp',
      busy,
      isOff,
      confirm: () => r4Asked && !isOff && confirm(page, r4Asked),
    },
  };
}
