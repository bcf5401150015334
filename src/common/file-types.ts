import { text } from './text';
import { extensionOf } from './upload';

/** Stored bytes of an unknown kind: the browser offers them as a download. */
export const plainBytes = 'application/octet-stream';

const office = 'application/vnd.openxmlformats-officedocument';

const EXT_MIME = new Map([
  ['pdf', 'application/pdf'],
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
  ['mp3', 'audio/mpeg'],
  ['mp4', 'video/mp4'],
  ['txt', 'text/plain'],
  ['csv', 'text/csv'],
  ['doc', 'application/msword'],
  ['docx', `${office}.wordprocessingml.document`],
  ['ppt', 'application/vnd.ms-powerpoint'],
  ['pptx', `${office}.presentationml.presentation`],
  ['xls', 'application/vnd.ms-excel'],
  ['xlsx', `${office}.spreadsheetml.sheet`],
]);

/** Without the drawings that may hold scripts: `image/svg+xml`. */
const media = /^(image|audio|video)\/[\w.-]+$/;
/** The words of a recording. */
const transcript = 'application/json';

/** The content type of a file that the centre takes, by its name; empty for any other. */
export function typeOfName(fileName: unknown): string {
  return EXT_MIME.get(extensionOf(fileName)) ?? '';
}

/** With its type's ending where it has none: to a name with a dot, such as "Unit 3. Animals", no browser adds one. */
export function savedName(name: string, type: unknown): string {
  const [ending] = [...EXT_MIME].find(([, known]) => known === essence(type)) ?? [];
  return ending && !typeOfName(name) ? `${name}.${ending}` : name;
}

/**
 * The content type for an object URL of an uploaded file. Its sender has chosen it: a web page would run as a part of the
 * portal, and a program would be saved as one whatever its name. So all that the centre doesn't take opens as plain bytes.
 * Only the bare type goes on: of `text/plain;a=b,text/html` a browser takes the last.
 */
export function openingType(contentType: unknown): string {
  const type = essence(contentType);
  const isTaken = media.test(type) || type === transcript || [...EXT_MIME.values()].includes(type);
  return isTaken ? type : plainBytes;
}

/** The link when it leads to a web page (http or https), else empty text: `javascript:` and `data:` never go out. */
export function webLink(link: unknown): string {
  const address = text(link).trim();
  return /^https?:\/\//i.test(address) ? address : '';
}

/** The bare type, without parameters such as the character set. */
function essence(contentType: unknown): string {
  return (text(contentType).split(';')[0] ?? '').trim().toLowerCase();
}
