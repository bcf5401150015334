/*
 * Plays the listening exercises of the phone app: words in a row, phrases by turns, Tests of
 * several tracks and their transcripts. The tests steer the viewer by its buttons and read the
 * position straight from the audio element in the dialog. Several of them alter a file by one byte
 * to see it refused, then restore it and try again. Throughout, they count live object URLs and
 * loaded players, which must fall to 0 once the viewer is closed or the child is changed.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { courseFiles } from '../../../demo/courses/catalogue';
import { courses } from '../../../demo/courses/courses';
import { accessibilityFaults } from '../../support/axe';
import { changeAnswer, open, painted } from '../../support/phone';
import {
  changeOneByte,
  listener,
  liveUrls,
  loadedPlayers,
  materialId,
  viewerOf,
} from '../../support/phone/lessons';

const words = { classId: 'PREA-90', sessionNo: 10 };
const exercises = { classId: 'PREA-90', sessionNo: 12 };
const tests = { classId: 'A3-90', sessionNo: 22 };

/**
 * Finds the button by a part of its attribute, so a short key such as “movers” is enough; the
 * first match is taken.
 */
function play(page: Page, setKey: string): Promise<void> {
  return page.locator(`[data-audio-lesson*="${setKey}"]`).first().click();
}

/**
 * The expression comes last in the block, so its value is what the evaluation answers. The braces
 * keep the constant local, and repeated calls do not declare it twice.
 */
function audio(page: Page, expression: string): Promise<number> {
  return page.evaluate(`{ const audio = document.querySelector('dialog audio'); ${expression} }`);
}

test('twelve words in a row, one of them again, and on from the same word after leaving', async () => {
  const { page, errors } = await listener('hvB');
  const { dialog, press, says, hurry } = viewerOf(page);
  const word = dialog.locator('.word');
  await open(page, 'materials', words);
  await play(page, 'vocabulary');
  await says(/^Nhắc lại: \w+ · nghỉ 2 giây$/);
  await hurry();
  await says('Đã nghe hết 12 từ.');
  expect(await word.textContent()).toBe('battery');
  // The first played stretch covers the whole recording to within half a second. A jump or a new
  // load between the words would have cut it short, so the twelve words ran as one piece.
  expect(await audio(page, 'audio.played.end(0) - audio.played.start(0) - audio.duration')).toBeCloseTo(0, 0);
  await dialog.getByText('Chọn từ (12)').click();
  expect(await accessibilityFaults(page)).toEqual([]);

  // At a tenth of the speed, the taps and choices below have time to fall within the same word and
  // its pause.
  await audio(page, 'audio.playbackRate = audio.defaultPlaybackRate = 0.1');
  await press('7. notebook');
  for (let times = 0; times < 5; times += 1) await press('Nghe lại từ');
  // Five repeats must not leave further URLs behind: there are two, however often the word is
  // heard again.
  expect(await liveUrls(page)).toBe(2);
  await dialog.getByLabel('Khoảng nghỉ giữa các từ').selectOption('4');
  await says('Nhắc lại: notebook · nghỉ 4 giây');
  await dialog.getByLabel('Khoảng nghỉ giữa các từ').selectOption('2');
  await press('Tạm dừng');
  const second = await audio(page, 'audio.currentTime');
  expect(second).toBeGreaterThan(10);
  await press('Đóng');
  expect([await liveUrls(page), await loadedPlayers(page)]).toEqual([0, 0]);

  await play(page, 'vocabulary');
  await page.waitForFunction(`document.querySelector('dialog audio')?.readyState === 4`);
  await press('Tạm dừng');
  // The saved place may lie slightly before the pause, but by less than 0.2 seconds.
  expect(await audio(page, 'audio.currentTime')).toBeGreaterThan(second - 0.2);
  expect(await word.textContent()).not.toBe('key');
  expect(errors).toEqual([]);
});

test('a phrase is practised turn by turn, and only from its reviewed files', async () => {
  const { page, errors } = await listener('hvB');
  const { dialog, press, says, hurry } = viewerOf(page);
  await open(page, 'materials', exercises);
  // Alters the transcript of the phrase and not its sound. That alone must keep the phrase from
  // being shown or played, as the zero counts below confirm.
  const undo = await changeOneByte(
    page,
    await materialId(page, 'Lời bài nghe · Luyện phát âm · Fresh fried fish'),
  );
  await play(page, 'pronunciation');
  await says('Nguồn câu luyện đã thay đổi; cần đối chiếu lại.');
  expect([await dialog.locator('.word').count(), await liveUrls(page)]).toEqual([0, 0]);
  await undo();
  // The web view refuses the first start, which comes long after the tap.
  await dialog.locator('audio').evaluate((player) => {
    const refuse = () => {
      Reflect.deleteProperty(player, 'play');
      return Promise.reject(new DOMException('', 'NotAllowedError'));
    };
    Object.assign(player, { play: refuse });
  });
  await press('Thử lại câu luyện');
  await says('Nhấn Tiếp tục nghe để phát.');
  await press('Tiếp tục nghe');
  await dialog.getByText('Fresh fried fish for Fred').waitFor();
  await press('Lượt sau');
  await dialog.getByLabel('Khoảng nghỉ giữa các lượt').selectOption('4');
  await says('Nhắc lại câu luyện · nghỉ 4 giây');
  // This is the last turn, so there is none to go on to, although the pause after it is still
  // running.
  expect(await dialog.getByRole('button', { name: 'Lượt sau' }).isDisabled()).toBe(true);
  await hurry();
  await says('Đã nghe hết các lượt.');
  await press('Nghe lại lượt');
  await says('Đã nghe hết lượt này.');
  expect(await accessibilityFaults(page)).toEqual([]);
  await press('Đóng');
  expect([await liveUrls(page), errors]).toEqual([0, []]);
});

test('a Test plays on with its transcript, resumes, refuses a changed track and leaves nothing behind', async () => {
  const { page, errors } = await listener('hvB');
  const { dialog, press, says, hurry } = viewerOf(page);
  const transcript = dialog.getByText('Lời bài nghe · Transcript');
  await open(page, 'materials', tests);
  // Here the transcript alone is altered: the recording plays on, and the refusal comes when the
  // transcript is opened.
  const undo = await changeOneByte(page, await materialId(page, 'Lời bài nghe · Movers 2 · Test 1'));
  await page.getByRole('button', { name: 'Nghe Movers 2 · Test 1' }).click();
  await viewerOf(page).pauseOnTrack(2);
  await transcript.click();
  await dialog.getByText('Lời bài nghe đã thay đổi; cần đối chiếu lại nguồn.').waitFor();
  await undo();
  await transcript.click();
  // The first click closes the transcript and this one opens it again, which makes it load the
  // restored file.
  await transcript.click();
  await dialog.getByText('Which pet has Peter got?').waitFor();
  expect(await accessibilityFaults(page)).toEqual([]);
  await audio(page, 'audio.currentTime = 7.5');
  await press('Đóng');

  // The altered recording belongs to the track after the one that is resumed. Track 2 therefore
  // still comes back at 7.5 seconds, and the refusal appears when the list moves on.
  const restore = await changeOneByte(page, await materialId(page, 'Movers 2 · Test 1 · Part 2'));
  await page.getByRole('button', { name: 'Nghe Movers 2 · Test 1' }).click();
  await says('Tiếp tục từ lần trước · Đoạn 2 / 6');
  // While the sound is playing the expression is false, which is not close to any number, so the
  // poll goes on until the player is paused at the saved second.
  await expect.poll(() => audio(page, 'audio.paused && audio.currentTime')).toBeCloseTo(7.5);
  await dialog.getByLabel('Khoảng nghỉ giữa các đoạn').selectOption('4');
  await hurry();
  await press('Tiếp tục nghe');
  await says('Nghỉ 4 giây để nhắc lại · tiếp theo: ');
  // Pausing in the gap between two tracks must remember which one comes next; with the gap then
  // set to 0, that track is loaded as soon as listening goes on.
  await press('Tạm dừng');
  await says('Đã tạm dừng · đoạn tiếp theo: ');
  await dialog.getByLabel('Khoảng nghỉ giữa các đoạn').selectOption('0');
  await press('Tiếp tục nghe');
  await says('Tệp nghe đã thay đổi; cần đối chiếu lại Test trước khi phát.');
  expect([await liveUrls(page), await loadedPlayers(page)]).toEqual([0, 0]);
  await restore();
  await press('Thử lại đoạn này');
  await says('Đã đến cuối danh sách (6 đoạn).');

  // Sixty taps, most of which overtake the load before them.
  await page.evaluate(`(async () => {
    const tracks = document.querySelectorAll('.player-tracks button');
    for (let tap = 0; tap < 60; tap += 1) {
      tracks[tap % 6].click();
      await new Promise((resolve) => setTimeout(resolve, tap % 7 * 5));
    }
  })()`);
  await says('Đã đến cuối danh sách (6 đoạn).');
  // One URL is left for the track that won. Each load that was overtaken has to free its own.
  expect(await liveUrls(page)).toBe(1);
  await press('Đóng');
  expect([await liveUrls(page), await loadedPlayers(page), errors]).toEqual([0, 0, []]);
});

test('a recording that cannot be played names the button that tries it again', async () => {
  const { page } = await listener('hvB');
  await open(page, 'materials', tests);
  // Replaces the setter of the audio source, so that whatever the viewer assigns, the element gets
  // a single byte that is no sound. The getter stays as it was, and mend puts the whole property
  // back. The closing undefined keeps the evaluation from answering a function.
  await page.evaluate(`{
    const [media, source] = [HTMLMediaElement.prototype, 'src'];
    const sound = Object.getOwnPropertyDescriptor(media, source);
    const noise = URL.createObjectURL(new Blob(['?']));
    Object.defineProperty(media, source, { ...sound, set() { sound.set.call(this, noise); } });
    window.mend = () => Object.defineProperty(media, source, sound);
    undefined;
  }`);
  await page.getByRole('button', { name: 'Nghe Movers 2 · Test 1' }).click();
  const { press, says, button } = viewerOf(page);
  await says(/Chọn Thử lại đoạn này để tiếp tục\.$/);
  // The 0 is there to be answered in place of the prototype object that mend returns.
  await page.evaluate('mend(); 0');
  await press('Thử lại đoạn này');
  await button('Tạm dừng').waitFor();
});

test('nothing plays on after a change of child, and each child has their own place', async () => {
  const { page, errors } = await listener('ph');
  const { dialog, button } = viewerOf(page);
  const select = async (uid: string) => {
    await page.evaluate(`QuiloNavigation.selectChild('${uid}')`);
    await painted(page);
  };
  const resume = page.getByRole('region', { name: 'Buổi vừa xem' });
  // Each round starts a different kind of player for one child and changes to the other while it
  // plays. Nothing is polled afterwards: dialog, players and URLs must be gone by the time the
  // page has been painted.
  for (const [lesson, setKey] of [
    [words, 'vocabulary'],
    [exercises, 'pronunciation'],
    [tests, 'movers'],
  ] as const) {
    await select('demo-hv-b');
    await open(page, 'materials', lesson);
    await play(page, setKey);
    await button('Tạm dừng').waitFor();
    await select('demo-hv-a');
    expect([await dialog.count(), await loadedPlayers(page), await liveUrls(page)]).toEqual([0, 0, 0]);
  }
  await page.getByRole('heading', { name: 'Chọn buổi học' }).waitFor();
  // The child now chosen has listened to nothing, so no place may be offered. The other child gets
  // back the last lesson of the loop, session 22.
  expect(await resume.count()).toBe(0);
  await select('demo-hv-b');
  await open(page, 'materials');
  expect(await resume.innerText()).toContain('Buổi 22 · A3-90');
  expect(errors).toEqual([]);
});

test('words that cannot be joined are heard one by one, and no picture is kept', async () => {
  const { page } = await listener('hvB');
  const { dialog, press, says } = viewerOf(page);
  await open(page, 'materials', words);
  const missing = await materialId(page, 'Đồ vật thường ngày · Luyện từ · watch');
  // One word fails and the others come with an empty picture. The failing case frees its own URL
  // before it throws, so whatever the counts find still alive was left by the viewer.
  await changeAnswer(
    page,
    'openMaterial',
    `(file) => {
      if (given[0].id === '${missing}') throw (URL.revokeObjectURL(file.href), new Error('Mất tệp.'));
      return { ...file, image: { ephemeral: true, href: URL.createObjectURL(new Blob()) } };
    }`,
  );
  await play(page, 'vocabulary');
  await says('Mất tệp.');
  await expect.poll(() => liveUrls(page)).toBe(0);
  await press('Nghe từng đoạn');
  await says(/^Nghỉ 2 giây để nhắc lại · tiếp theo: /);
  await dialog.getByLabel('Khoảng nghỉ giữa các đoạn').selectOption('auto');
  await dialog.getByText('Các từ ngắn phát nối tiếp.').waitFor();
  await says('Mất tệp.');
  // One by one, the words play as far as the missing one and stop there with its name shown; the
  // pictures of those before it have been freed.
  expect([await dialog.locator('.word').textContent(), await liveUrls(page)]).toEqual(['watch', 0]);
});

test('a transcript is cut out of its reviewed PDF, whose worker then ends', async () => {
  const { page, errors } = await listener('hv');
  const { dialog } = viewerOf(page);
  const guide = courses().mediaTables.passageTranscripts.find(
    ({ format }) => format === 'multi-page-dialogue',
  );
  // Picks the recording and the document that the guide names and turns them into data URLs,
  // because what is passed to the page here has to be plain text.
  const files = courseFiles(guide?.programId, guide?.sessionNo)
    .filter(({ id }) => id === guide?.audioId || id === guide?.documentId)
    .map(({ id, contentType, bytes }) => ({
      id,
      url: `data:${contentType};base64,${bytes.toString('base64')}`,
    }));
  const track = { id: guide?.audioId, transcriptGuide: { ...guide, materialId: guide?.documentId } };
  // The viewer gets a list of one track and a loader. The loader makes a new object URL on each
  // call, as the viewer may free the one it was given.
  await page.evaluate(`QuiloMaterialViewer.openPlaylist([${JSON.stringify(track)}], async (id) => {
    const blob = await (await fetch(${JSON.stringify(files)}.find((file) => file.id === id).url)).blob();
    return { ephemeral: true, href: URL.createObjectURL(blob), type: blob.type };
  })`);
  await dialog.getByText('Lời bài nghe · Transcript').click();
  // The last words stand at the end of the dialogue, so seeing them shows that the cut reached
  // across the pages to its end.
  await dialog.locator('[lang=en]', { hasText: guide?.lastWords }).waitFor();
  // The worker may end a little after the text has appeared, hence the poll.
  await expect.poll(() => page.workers().length).toBe(0);
  expect(errors).toEqual([]);
});
