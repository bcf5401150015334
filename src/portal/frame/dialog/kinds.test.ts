/*
 * Checks what a dialog says about itself for a given page state. The first table reads the heading
 * through `headingOf`, the second the template flags through `kindFlags`. Both functions look the
 * kind up in the page's own `allDialogs()`, so a row also fails when its feature no longer
 * declares that kind.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { portalPage, signIn } from '../../../../test/fixtures/portal-page';
import type { Modal, Patch } from '../../portal';
import { headingOf, kindFlags } from './kinds';

beforeAll(() => loadScripts('programs', 'schedule-ops'));

/**
 * The spaces round the title must be gone in the heading 'Bài nộp · Viết 80 từ'. Only `bai-1` is
 * listed, so `submit:bai-2` finds no assignment and gets the general words.
 */
const assignments = [{ id: 'bai-1', title: ' Viết 80 từ ' }];

/** Titles and leads that depend on what their owners keep in the page's state. */
test.each<[modal: Modal, state: Patch, title: string, lead: string]>([
  ['class', {}, 'Tạo lớp mới', 'Mã lớp, khóa học, giáo viên chủ nhiệm, lịch và phòng.'],
  [
    'class',
    { classEditCode: 'A1-02' },
    'Sửa lớp A1-02',
    'Mã lớp, khóa học, giáo viên chủ nhiệm, lịch và phòng.',
  ],
  [
    'catalogStatus',
    { catStat: { kind: 'room', id: 'r1', name: 'Phòng 101', status: 'inactive' } },
    'Ngừng dùng phòng',
    'Không xóa lịch sử; không tự hủy / dời buổi.',
  ],
  ['grade:bai-1', { fbAssignments: assignments, gvClass: 'B2-01' }, 'Bài nộp · Viết 80 từ', 'Lớp B2-01'],
  ['submit:bai-2', { fbAssignments: assignments }, 'Nộp bài', 'Bài của lớp đang xem'],
  ['sessionView', {}, 'Chi tiết buổi học', 'Chỉ xem thông tin buổi. Cổng này không sửa hay hủy lịch.'],
])('%s with %j', async (modal, state, title, lead) => {
  signIn({ uid: 'gv1', role: 'gv' });
  const patch: Patch = { modal, ...state };
  expect(headingOf(await portalPage(patch))).toMatchObject({ title, lead });
});

test.each<[modal: Modal | '', flags: string[]]>([
  ['certPub', ['modalIsCertPub']],
  ['submission:s1', ['modalIsSubmission']],
  ['submission:', []],
  ['', []],
])('a flag tells which form stands in the dialog: "%s"', async (modal, flags) => {
  const all = Object.entries(kindFlags(await portalPage({ modal })));
  // Comparing the whole list also proves that no second flag is on. `submission:` has no id after
  // its colon, so it turns on none.
  expect(all.flatMap(([flag, isOn]) => (isOn ? [flag] : []))).toEqual(flags);
});
