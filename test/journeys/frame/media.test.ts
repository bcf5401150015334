/*
 * Puts an audio or video element into the site's page and checks the control bar that appears for
 * it. openMedia returns the page and `says`, which waits until the bar's status holds a text; the
 * tests use it after each action so that the next one finds the bar settled. The sound is made in
 * memory, so no media file is needed.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';

/** Ten seconds of silence, as a file that the browser can play. */
function silence(): string {
  const samples = 8000 * 10;
  // Samples of 8 bits have no sign, so silence is the middle value 128, not zero. The first 44
  // bytes are then overwritten by the header.
  const file = Buffer.alloc(44 + samples, 128);
  file.write('RIFF', 0);
  // Counts the bytes after this field: 36 of header and 80,000 samples make 80,036, eight less
  // than the whole file.
  file.writeUInt32LE(36 + samples, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(8000, 24);
  file.writeUInt32LE(8000, 28);
  file.writeUInt16LE(1, 32);
  file.writeUInt16LE(8, 34);
  file.write('data', 36);
  file.writeUInt32LE(samples, 40);
  return `data:audio/wav;base64,${file.toString('base64')}`;
}

async function openMedia(
  tag: 'audio' | 'video',
): Promise<{ page: Page; says: (text: string) => Promise<void> }> {
  const { page } = await newPage();
  await page.goto('/lms/');
  await page.getByRole('banner').waitFor();
  await page.evaluate(
    ({ tag, source }) => {
      const media = Object.assign(document.createElement(tag), { id: 'media', src: source });
      document.querySelector('.ql-page')?.append(media);
    },
    { tag, source: silence() },
  );
  const bar = page.locator(`[data-quilo-media-controls="${tag}"]`);
  // The bar is found by the kind of element, so the audio and video tests cannot pass on the wrong
  // bar.
  return { page, says: (text) => bar.getByRole('status').filter({ hasText: text }).waitFor() };
}

const isPaused = (page: Page) =>
  page.evaluate(() => document.querySelector<HTMLMediaElement>('#media')?.paused);

test('a file plays and pauses by large buttons; another file starts anew; the bar goes with its file', async () => {
  const { page, says } = await openMedia('audio');
  await says('Bấm Phát để bắt đầu.');
  await page.getByRole('button', { name: 'Phát âm thanh', exact: true }).click();
  await says('Âm thanh đang phát.');
  // Enter goes to whatever has the focus, so the focus has to be on a working button after each
  // change.
  await page.keyboard.press('Enter');
  await says('Đã tạm dừng.');
  await page.keyboard.press('Enter');
  await says('Âm thanh đang phát.');

  // The same element gets a source that cannot be played, while the old one is still running.
  await page.evaluate(() =>
    document.querySelector('#media')?.setAttribute('src', 'data:audio/wav;base64,AA=='),
  );
  await says('Không phát được tệp này. Thử tải về hoặc mở lại học liệu.');
  expect(await isPaused(page)).toBe(true);
  await page.evaluate(() => document.querySelector('#media')?.remove());
  await page.locator('[data-quilo-media-controls]').waitFor({ state: 'detached' });
});

test('a file that plays stops for good when another user signs in', async () => {
  const { page, says } = await openMedia('video');
  const buttons = page.locator('[data-quilo-media-controls] button');
  await expect
    .poll(() => buttons.allTextContents())
    .toEqual(['Phát video', 'Tạm dừng video', 'Toàn màn hình video']);
  await page.getByRole('button', { name: 'Phát video', exact: true }).click();
  await says('Video đang phát.');
  // Signing in through the provider leaves the page and its media element in place, which a visit
  // to the form might not.
  await page.evaluate(async () => {
    const account = OEAuth?.seedAccounts.find(({ role }) => role === 'hv');
    await OEAuth?.signIn(account?.email ?? '', OEAuth.seedPassword);
  });
  await says('Phiên hoặc phạm vi tệp đã thay đổi. Mở lại học liệu.');
  expect(await isPaused(page)).toBe(true);
  expect(await buttons.evaluateAll((all) => all.map((button) => button.matches(':disabled')))).toEqual([
    true,
    true,
    true,
  ]);
});
