/*
 * Checks how screens are named and reached, and how a cancelled session is treated. Names are
 * tested at compile time, in the sources as text, and at run time for links from outside; the last
 * test runs the real model loading and painting against a demo provider.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { phoneOf } from '../../../test/fixtures/phone-provider';
import { create } from '../../runtime/phone';
import { inlineButton } from '../editors/inline-button';
import { loadModel } from '../model/load';
import { btn } from '../ui/blocks';
import { ownHome } from './home/home';
import { screenOf } from './index';

test('a misspelt screen does not compile', () => {
  // @ts-expect-error: there is no such screen
  btn('Mở', 'sesion');
  // @ts-expect-error: only the content editors open inside a card
  inlineButton('Sửa', 'attendance');

  // A name written straight into markup would slip past the compiler.
  const handwritten = readdirSync('src/mobile', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .filter((file) => /data-(go|inline-editor)="\w/.test(readFileSync(`src/mobile/${file}`, 'utf8')));
  expect(handwritten).toEqual([]);
});

// 'constructor' exists on every plain object through its prototype, so a bare lookup would find
// something that is no screen.
test.each([
  ['schedule', 'Lịch học'],
  ['grading', 'Chấm bài'],
  ['sesion', 'Quilo'],
  ['constructor', 'Quilo'],
])('a link from outside to %s is titled %s', (name, title) => {
  expect(screenOf(name).title).toBe(title);
});

test("a child's attendance leaves out a session that was called off after its roll call", async () => {
  const { core, provider } = await phoneOf('demo-ph');
  const { user } = provider.state;
  if (!user) throw new Error('Nobody is signed in');
  const mark = { classId: 'WAY-01', studentUid: 'demo-hv-a', status: 'Vắng' };
  // Both records must be written before the model is loaded.
  core.write('attendance', 'off', { ...mark, sessionNo: 4, sessionId: 's-cancelled' });
  core.write('attendance', 'on', { ...mark, sessionNo: 3, sessionId: 's-today' });
  const runtime = create(provider);
  const model = await loadModel(runtime, user);
  expect(ownHome({ user, model }).toString()).toContain('Tính trên 2 bản ghi điểm danh');
  const results = await screenOf('progress').paint({ user, model, runtime, params: {} });
  expect(results.toString().match(/buổi đã nghỉ \(không tính\)/g)).toHaveLength(1);
});
