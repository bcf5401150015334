/** One page as it is shown: whole, or cut into its questions so that a phone can read them. */

import { type PdfPage, pixelRatio, renderPage } from '../../../runtime/pdf';
import type { Panel, Region, StudyGuide } from '../../courses/tables';
import { html } from '../../ui/html';
import { fill } from '../parts/elements';

interface Drawing {
  readonly page: PdfPage;
  readonly title: string;
  /** In CSS pixels. */
  readonly width: number;
  readonly signal: AbortSignal;
}

/** In device pixels. A phone answers a wider canvas with a blank one. */
const widestCanvas = 4096;

export function displayWidth(areaWidth: number): number {
  return Math.min(850, Math.max(180, areaWidth - 16));
}

export function panelsOf(guide: StudyGuide, page: number, areaWidth: number): Panel | undefined {
  const panels = (areaWidth > 520 ? guide.desktopPanels : guide.mobilePanels)?.[page];
  if (areaWidth < 180 || !panels?.instruction || !Array.isArray(panels.regions)) return undefined;
  const { regions } = panels;
  return regions.length >= 1 && regions.length <= 8 && regions.every(isReadable) ? panels : undefined;
}

function isReadable({ label, x, y, width, height }: Region): boolean {
  const isNamed = typeof label === 'string' && label.length >= 1 && label.length <= 80;
  return isNamed && x >= 0 && y >= 0 && width >= 0.2 && height >= 0.1 && x + width <= 1 && y + height <= 1;
}

export async function wholePage({ page, title, width, signal }: Drawing): Promise<HTMLElement> {
  const canvas = picture(`${title} · Trang ${page.pageNumber}`);
  await renderPage(page, canvas, width, signal);
  return canvas;
}

/** The page is drawn once, so large that its narrowest region fills the width, and then cut up. */
export async function panelList(drawing: Drawing, { instruction, regions }: Panel): Promise<HTMLElement> {
  const { page, title, width, signal } = drawing;
  const narrowest = Math.min(...regions.map((region) => region.width));
  const sheet = document.createElement('canvas');
  await renderPage(page, sheet, Math.min(width / narrowest, widestCanvas / pixelRatio()), signal);

  const list = document.createElement('section');
  list.className = 'reader-panels';
  list.setAttribute('aria-label', `Các câu hỏi trong trang ${page.pageNumber}`);
  fill(list, html`<p>${instruction}</p>`);
  for (const region of regions) {
    const figure = document.createElement('figure');
    fill(figure, html`<figcaption>${region.label}</figcaption>`);
    const canvas = picture(`${title} · Trang ${page.pageNumber} · ${region.label}`);
    copyRegion(sheet, region, canvas, width);
    figure.append(canvas);
    list.append(figure);
  }
  releaseCanvas(sheet);
  return list;
}

function copyRegion(
  sheet: HTMLCanvasElement,
  region: Region,
  canvas: HTMLCanvasElement,
  width: number,
): void {
  const [across, down] = [region.width * sheet.width, region.height * sheet.height];
  canvas.width = Math.ceil(width * pixelRatio());
  canvas.height = Math.ceil((canvas.width * down) / across);
  canvas.style.width = `${width}px`;
  const [left, top] = [region.x * sheet.width, region.y * sheet.height];
  canvas.getContext('2d')?.drawImage(sheet, left, top, across, down, 0, 0, canvas.width, canvas.height);
}

function picture(label: string): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.setAttribute('role', 'img');
  canvas.setAttribute('aria-label', label);
  return canvas;
}

/** Frees its pixels now; left to the collector, a quickly leafed book would fill an old phone. */
export function releaseCanvas(canvas: HTMLCanvasElement): void {
  canvas.width = 0;
  canvas.height = 0;
}
