import { expect, test, vi } from 'vitest';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import { Editing } from './editing';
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
  const form = new Editing<Lesson>((name, stored) => ({ label: name, stored: stored[name] }));
  form.fill(lessons[id] ?? { title: '', note: '' });
  const line = { breaks: false };
  const failed = vi.fn<(error: unknown) => void>();
  const save = (typed: Lesson) =>
    saveRecord(page, {
      busy: 'asgBusy',
      isPlain,
      id,
      typed,
      form,
      read: async (_, wanted) => lessons[wanted] ?? null,
      async ask(_, now, attempt) {
        lessons[attempt.id || attempt.opId] = now;
        if (line.breaks) throw new TypeError('Failed to fetch');
      },
      done: () => {},
      failed,
    });
  return { line, failed, save };
}

test("a retry after a lost answer leaves a colleague's later words alone", async () => {
  const lessons: Record<string, Lesson> = { a: { title: 'Thư', note: '' } };
  const { line, failed, save } = await lessonForm(lessons, 'a');
  const typed = { title: 'Bức thư', note: '' };
  line.breaks = true;
  await save(typed);
  expect(lessons.a).toEqual(typed);

  line.breaks = false;
  lessons.a = { title: 'Thư tay', note: 'Mang phong bì' };
  expect(await save(typed)).toBe(false);
  expect(failed.mock.lastCall).toMatchObject([{ message: expect.stringContaining('title: “Thư tay”') }]);
  expect(await save(typed)).toBe(true);
  expect(lessons).toEqual({ a: { title: 'Bức thư', note: 'Mang phong bì' } });
});

test("a correction of a try that never arrived does not take a colleague's words away first", async () => {
  const lessons: Record<string, Lesson> = { a: { title: 'Thư', note: '' } };
  const { line, failed, save } = await lessonForm(lessons, 'a', false);
  line.breaks = true;
  await save({ title: 'Bưc thư', note: '' });

  line.breaks = false;
  lessons.a = { title: 'Thư tay', note: '' };
  expect(await save({ title: 'Bức thư', note: '' })).toBe(false);
  expect(failed.mock.lastCall).toMatchObject([{ message: expect.stringContaining('title: “Thư tay”') }]);
  expect(lessons.a).toEqual({ title: 'Thư tay', note: '' });
});

test.each([true, false])(
  'a new record whose answer was lost is one, whether stored (%s) or not',
  async (isStored) => {
    const lessons: Record<string, Lesson> = {};
    const { line, save } = await lessonForm(lessons, '');
    line.breaks = true;
    await save({ title: 'Thư', note: '' });
    const [id = ''] = Object.keys(lessons);
    if (isStored) lessons[id] = { title: 'Thư', note: 'Mang phong bì' };
    else delete lessons[id];

    await save({ title: 'Thư tay', note: '' });
    line.breaks = false;
    await save({ title: 'Bức thư', note: '' });
    expect(lessons).toEqual({ [id]: { title: 'Bức thư', note: isStored ? 'Mang phong bì' : '' } });
  },
);
