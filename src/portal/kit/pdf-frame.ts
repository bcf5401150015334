/** Browsers of phones leave a frame with a PDF empty. Older ones don't tell. */
export const canFramePdf = (): boolean => navigator.pdfViewerEnabled !== false;

export const PDF_ELSEWHERE = 'Máy này không hiện PDF ngay trong trang.';
