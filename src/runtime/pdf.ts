/**
 * The one door to the PDF library. It weighs more than the whole phone app, so it is fetched from our own origin when
 * the first document opens. Whatever is started here ends with the signal that it was given.
 */
import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist';

export type PdfDocument = Pick<PDFDocumentProxy, 'numPages' | 'getPage'>;
export type PdfPage = PDFPageProxy;

type Library = Pick<typeof import('pdfjs-dist'), 'getDocument' | 'GlobalWorkerOptions'>;

/** Where the build puts the library, its worker and its fonts. */
export const pdfFolder = '/mobile/pdf/';

let library: Promise<Library> | undefined;
let failures = 0;

function loadLibrary(): Promise<Library> {
  // A web view remembers a failed import under its address, so each new attempt takes another.
  const attempt = failures > 0 ? `?attempt=${failures}` : '';
  library ??= import(`${location.origin}${pdfFolder}pdf.js${attempt}`).then(
    (loaded: Library) => {
      loaded.GlobalWorkerOptions.workerSrc = `${pdfFolder}pdf.worker.js`;
      return loaded;
    },
    (cause) => {
      library = undefined;
      failures += 1;
      throw new Error('Chưa tải được trình đọc PDF. Kiểm tra kết nối rồi thử lại.', { cause });
    },
  );
  return library;
}

/** The document lives until the signal is aborted. The bytes stay the caller's. */
export async function openPdf(bytes: Uint8Array, signal: AbortSignal): Promise<PdfDocument> {
  const { getDocument } = await loadLibrary();
  refuseAborted(signal);
  const loading = getDocument({
    // The library hands the buffer over to its worker.
    data: bytes.slice(),
    isEvalSupported: false,
    standardFontDataUrl: `${pdfFolder}fonts/`,
  });
  return new Promise((resolve, reject) => {
    // A load that is destroyed half-way may never answer.
    const end = () => {
      reject(cancelled());
      loading.destroy().catch(() => {});
    };
    signal.addEventListener('abort', end, { once: true });
    loading.promise.then(resolve, reject);
  });
}

/** Device pixels for one CSS pixel. Nobody sees more than two, and an old phone would pay for them in memory. */
export function pixelRatio(): number {
  return Math.min(2, window.devicePixelRatio || 1);
}

/** Draws the page for showing it `width` CSS pixels wide. */
export async function renderPage(
  page: PdfPage,
  canvas: HTMLCanvasElement,
  width: number,
  signal: AbortSignal,
): Promise<void> {
  refuseAborted(signal);
  const ratio = pixelRatio();
  const viewport = page.getViewport({ scale: width / page.getViewport({ scale: 1 }).width });
  canvas.width = Math.ceil(width * ratio);
  canvas.height = Math.ceil(viewport.height * ratio);
  canvas.style.width = `${width}px`;
  const canvasContext = canvas.getContext('2d');
  if (!canvasContext) throw new Error('Chưa hiển thị được trang.');
  const task = page.render({ canvasContext, viewport, transform: [ratio, 0, 0, ratio, 0, 0] });
  const cancel = () => task.cancel();
  signal.addEventListener('abort', cancel);
  try {
    await task.promise;
  } finally {
    signal.removeEventListener('abort', cancel);
  }
}

function cancelled(): DOMException {
  return new DOMException('Đã hủy mở học liệu.', 'AbortError');
}

function refuseAborted(signal: AbortSignal): void {
  if (signal.aborted) throw cancelled();
}
