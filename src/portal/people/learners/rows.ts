/** A learner's or a parent's line in the list, at each width. */
import type { DirectoryRow } from '../../../rules/people/directory/directory';
import { joined, type Layout, NAME_SORTS, toneOf } from '../directory/table';
import type { Kind } from './lists';

const BY_STATE = { value: 'status:asc', label: 'Trạng thái' };

export const KINDS = {
  hv: {
    word: 'học viên',
    searched: ['name', 'code', 'email', 'peopleId', 'rowId'],
    sorts: [
      ...NAME_SORTS,
      { value: 'code:asc', label: 'Mã học viên' },
      { value: 'classes:desc', label: 'Nhiều lớp nhất' },
      BY_STATE,
    ],
    heads: {
      wide: ['Họ tên', 'Mã học viên', 'Lớp đang học', 'Trạng thái'],
      middle: ['Học viên · lớp', 'Trạng thái'],
      narrow: [],
    },
  },
  ph: {
    word: 'phụ huynh',
    searched: ['name', 'email', 'peopleId', 'rowId'],
    sorts: [...NAME_SORTS, { value: 'children:desc', label: 'Nhiều con nhất' }, BY_STATE],
    heads: {
      wide: ['Họ tên', 'Email', 'Con đã liên kết', 'Trạng thái'],
      middle: ['Phụ huynh · con', 'Trạng thái'],
      narrow: [],
    },
  },
} as const satisfies Record<Kind, unknown>;

function learnerLines({ code, email, classLabel, accountLabel, activeLabel }: DirectoryRow) {
  return {
    cells: [code || '—', classLabel || '—'],
    middle: joined(code || email, classLabel || 'chưa ghi danh'),
    narrow: joined(
      code || email || 'Chưa có mã hoặc email',
      accountLabel,
      classLabel || 'chưa ghi danh lớp nào',
      activeLabel,
    ),
  };
}

function parentLines({ code, email, childCount, accountLabel, activeLabel }: DirectoryRow) {
  const children = childCount ? `${childCount} con` : '';
  return {
    cells: [email || code || '—', children || '—'],
    middle: joined(email || code, children || 'chưa liên kết con'),
    narrow: joined(
      email || code || 'Chưa có email hoặc mã',
      accountLabel,
      children ? `${children} đã liên kết` : 'chưa liên kết con nào',
      activeLabel,
    ),
  };
}

export function rowWords(row: DirectoryRow, layout: Layout) {
  const { code, email, accountLabel, activeLabel } = row;
  const { cells, ...lines } = row.kind === 'ph' ? parentLines(row) : learnerLines(row);
  const wide =
    accountLabel === activeLabel ? code || email || 'chưa có email trong hồ sơ' : joined(accountLabel, code);
  return {
    key: row.rowId,
    name: row.name,
    line: { ...lines, wide }[layout],
    cells: layout === 'wide' ? cells : [],
    state: activeLabel,
    tone: toneOf(row.activeState),
  };
}
