import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Device } from '../browser';
import { newPhone, type PhoneRole, type PhoneVisit, signIn } from './index';

/** Notes every object URL that is still alive and every player that has played. */
function watchMedia(): void {
  const [alive, played] = [new Set<string>(), new Set<EventTarget | null>()];
  const { createObjectURL, revokeObjectURL } = URL;
  URL.createObjectURL = (blob) => {
    const url = createObjectURL(blob);
    alive.add(url);
    return url;
  };
  URL.revokeObjectURL = (url) => {
    alive.delete(url);
    revokeObjectURL(url);
  };
  addEventListener('play', ({ target }) => played.add(target), true);
  Object.assign(window, { alive, played });
}

export async function listener(role: PhoneRole, device?: Device): Promise<PhoneVisit> {
  const visit = await newPhone(watchMedia, '', device);
  await signIn(visit.page, role);
  return visit;
}

export function liveUrls(page: Page): Promise<number> {
  return page.evaluate('alive.size');
}

export function loadedPlayers(page: Page): Promise<number> {
  return page.evaluate('[...played].filter((audio) => !audio.paused || audio.readyState > 0).length');
}

/** The viewer's dialog, as its user meets it. */
export function viewerOf(page: Page) {
  const dialog = page.locator('dialog.material-viewer-dialog');
  const button = (name: string) => dialog.getByRole('button', { name, exact: true });
  return {
    dialog,
    button,
    press: (name: string) => button(name).click(),
    says: (words: string | RegExp) =>
      expect.poll(() => dialog.getByRole('status').textContent(), { interval: 25 }).toMatch(words),
    /** From now on the open player runs at the web view's highest speed. */
    hurry: () =>
      dialog
        .locator('audio')
        .evaluate((audio) => void Object.assign(audio, { defaultPlaybackRate: 16, playbackRate: 16 })),
    /** The list of tracks answers only once the set plays. */
    async pauseOnTrack(no: number): Promise<void> {
      await button('Tạm dừng').waitFor();
      await dialog.getByText(/^Chọn đoạn nghe/).click();
      await dialog.getByRole('button', { name: new RegExp(`^${no}\\. `) }).click();
      await button('Tạm dừng').click();
    },
  };
}

/** From now on the material's file arrives with one byte changed; the answer undoes that. */
export async function changeOneByte(page: Page, id: string): Promise<() => Promise<unknown>> {
  await page.evaluate(`{
    const open = OEAuth.data.openMaterial;
    window.restoreFile = () => { OEAuth.data.openMaterial = open; };
    OEAuth.data.openMaterial = async (row, still) => {
      const file = await open(row, still);
      if (row.id !== '${id}') return file;
      const bytes = new Uint8Array(await (await fetch(file.href)).arrayBuffer());
      URL.revokeObjectURL(file.href);
      // In a PDF this is a comment, so that the changed file still opens.
      bytes[11] ^= 1;
      return { ...file, href: URL.createObjectURL(new Blob([bytes], { type: file.type })) };
    };
  }`);
  return () => page.evaluate('restoreFile()');
}

/** The id of the learner's material with this title. */
export function materialId(page: Page, title: string): Promise<string> {
  return page.evaluate(
    `OEAuth.data.listMaterials({}).then((rows) => rows.find((row) => row.title === ${JSON.stringify(title)}).id)`,
  );
}
