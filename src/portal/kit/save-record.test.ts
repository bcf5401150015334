import { expect, test, vi } from 'vitest';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import { Editing } from '../../common/editing';
import { saveRecord } from './save-record';

interface Lesson {
  readonly title: string;
  readonly note: string;
}

/** A form over a server that stores what it is sent, and a line that breaks before the answer. */
async function lessonForm(lessons: Record<string, Lesson>, id: string, isPlain = true) {
  const page = await portalPage();
  signIn({ uid: 'gv1', role: 'gv' });
  page.setState({ modal: 'asg' });
  await rendered(page);
  let shown = lessons[id] ?? { title: '', note: '' };
  const form = new Editing<Lesson>(
    (name, stored) => ({ label: name, stored: stored[name] }),
    (stored) => {
      shown = { ...shown, ...stored };
    },
  );
  form.fill(shown);
  const line = { breaks: false };
  const known = new Set<string>();
  const failed = vi.fn<(error: unknown) => void>();
  const save = (typed: Partial<Lesson> = {}) => {
    shown = { ...shown, ...typed };
    return saveRecord(page, {
      busy: 'asgBusy',
      isPlain,
      id,
      typed: shown,
      form,
      read: async (_, wanted) => lessons[wanted] ?? null,
      async ask(_, now, attempt) {
        if (isPlain || !known.has(attempt.opId)) lessons[attempt.id || attempt.opId] = now;
        known.add(attempt.opId);
        if (line.breaks) throw new TypeError('Failed to fetch');
      },
      done: () => {},
      failed,
    });
  };
  return { line, failed, save };
}

test.each([true, false])(
  "a retry after a lost answer (plain: %s) tells of a colleague's later words first",
  async (isPlain) => {
    const lessons: Record<string, Lesson> = { a: { title: 'Thư', note: '' } };
    const { line, failed, save } = await lessonForm(lessons, 'a', isPlain);
    line.breaks = true;
    await save({ title: 'Bức thư' });
    expect(lessons.a).toEqual({ title: 'Bức thư', note: '' });

    line.breaks = false;
    lessons.a = { title: 'Thư tay', note: 'Mang phong bì' };
    expect(await save()).toBe(false);
    expect(failed.mock.lastCall).toMatchObject([
      { message: expect.stringMatching(/title: “Thư tay”\n.*note: “Mang phong bì”/) },
    ]);
    expect(await save()).toBe(true);
    expect(lessons).toEqual({ a: { title: 'Bức thư', note: 'Mang phong bì' } });
  },
);

test('a retry after a lost answer tells that a colleague has put the old words back, and then counts', async () => {
  const lessons: Record<string, Lesson> = { a: { title: 'Thư', note: '' } };
  const { line, failed, save } = await lessonForm(lessons, 'a', false);
  line.breaks = true;
  await save({ title: 'Bức thư' });
  line.breaks = false;
  lessons.a = { title: 'Thư', note: '' };
  expect(await save()).toBe(false);
  expect(failed.mock.lastCall).toMatchObject([{ message: expect.stringContaining('title: “Thư”') }]);
  expect(await save()).toBe(true);
  expect(lessons.a).toEqual({ title: 'Bức thư', note: '' });
});

test("a correction of a try that never arrived does not take a colleague's words away first", async () => {
  const lessons: Record<string, Lesson> = { a: { title: 'Thư', note: '' } };
  const { line, failed, save } = await lessonForm(lessons, 'a', false);
  line.breaks = true;
  await save({ title: 'Bưc thư' });

  line.breaks = false;
  lessons.a = { title: 'Thư tay', note: '' };
  expect(await save({ title: 'Bức thư' })).toBe(false);
  expect(failed.mock.lastCall).toMatchObject([{ message: expect.stringContaining('title: “Thư tay”') }]);
  expect(lessons.a).toEqual({ title: 'Thư tay', note: '' });
});

test.each([true, false])(
  'a new record whose answer was lost is one, whether stored (%s) or not',
  async (isStored) => {
    const lessons: Record<string, Lesson> = {};
    const { line, save } = await lessonForm(lessons, '');
    line.breaks = true;
    await save({ title: 'Thư' });
    const [id = ''] = Object.keys(lessons);
    if (!isStored) delete lessons[id];

    await save({ title: 'Thư tay' });
    line.breaks = false;
    await save({ title: 'Bức thư' });
    expect(lessons).toEqual({ [id]: { title: 'Bức thư', note: '' } });
  },
);

test('what a colleague has added to a new record is shown before a retry says that all is stored', async () => {
  const lessons: Record<string, Lesson> = {};
  const { line, save } = await lessonForm(lessons, '');
  line.breaks = true;
  await save({ title: 'Thư' });
  const [id = ''] = Object.keys(lessons);
  lessons[id] = { title: 'Thư', note: 'Mang phong bì' };
  line.breaks = false;
  expect([await save(), await save()]).toEqual([false, true]);
  expect(lessons).toEqual({ [id]: { title: 'Thư', note: 'Mang phong bì' } });
});
