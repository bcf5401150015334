import { openingType, plainBytes, savedName } from '../../common/file-types';
import { fields } from '../../common/record';
import { text } from '../../common/text';

declare global {
  /** Of the Android host: shows or saves the file behind an address of the page. */
  var __quiloTransfer:
    | ((href: string, fileName: string, type: string, mode: 'preview' | 'download') => void)
    | undefined;
}

/** What a browser shows by itself. Anything else it saves, and under a number in place of its name. */
function isShown(type: string): boolean {
  // Those of phones have no place for a PDF.
  if (type === 'application/pdf') return navigator.pdfViewerEnabled !== false;
  return /^(image|audio|video)\/|^text\/plain$|^application\/json$/.test(type);
}

/** Opens a file as the provider answers it; false when it has no address. */
export function openFile(file: unknown): boolean {
  const { href, fileName, title, type } = fields(file);
  const address = text(href);
  if (!address) return false;
  const name = text(fileName) || text(title) || 'tai-lieu';
  if (globalThis.__quiloTransfer) {
    globalThis.__quiloTransfer(address, name, text(type) || plainBytes, 'preview');
  } else if (!isShown(openingType(type)) || globalThis.QuiloNavigation?.hasUnsavedChanges()) {
    // A web page, a drawing with scripts or an unknown kind would run as a part of the app. Any file would take the place
    // of a mark that is being typed.
    saveFile(address, savedName(name, type));
  } else {
    location.assign(address);
  }
  return true;
}

export function saveFile(address: string, name: string): void {
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
}
