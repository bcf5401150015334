/** The file store's protocol: `/v0/b/{bucket}/o/{path}`. Every bucket name means the one store. */
import { fields } from '../../src/common/record';
import { text } from '../../src/common/text';
import { mayReadFile, mayWriteFile } from './access/files';
import { Rights } from './access/rights';
import { type Asked, type Backend, limits, parseJson, readBody, sendBytes, sendJson } from './http';
import { denied, malformed, Refusal } from './refusal';
import type { NewFile, StoredFile } from './store/files';

export async function answerStorage(backend: Backend, asked: Asked, bucket: string, encodedPath: string) {
  const { request, response, url, caller } = asked;
  const path = pathOf(encodedPath, url);
  const exchange = { kind: 'file', names: path.split('/', 1), uid: caller?.uid } as const;
  if (request.method === 'POST') {
    const upload = {
      path,
      ...uploadOf(await readBody(request, limits.file), request.headers['content-type']),
    };
    const file = await backend.probe.around(exchange, () => {
      if (!mayWriteFile(new Rights(backend.documents, caller), upload, backend.files.has(path)))
        throw denied();
      backend.files.put(upload);
      return existing(backend.files.get(path));
    });
    return sendJson(response, describe(file, bucket));
  }
  if (request.method !== 'GET') throw denied();
  const file = await backend.probe.around(exchange, () => {
    const found = backend.files.get(path);
    const hasToken = found?.token === url.searchParams.get('token');
    if (!hasToken && !mayReadFile(new Rights(backend.documents, caller), path)) throw denied();
    return existing(found);
  });
  if (url.searchParams.get('alt') === 'media') sendBytes(response, file.bytes, file.contentType);
  else sendJson(response, describe(file, bucket));
}

function pathOf(encoded: string, url: URL): string {
  try {
    const path = encoded ? decodeURIComponent(encoded) : (url.searchParams.get('name') ?? '');
    if (path.length <= 1024 && !path.split('/').some((step) => ['', '.', '..'].includes(step))) return path;
  } catch {
    // Refused below.
  }
  throw malformed('Not the path of a file.');
}

function existing(file: StoredFile | undefined): StoredFile {
  if (!file) throw new Refusal('not-found', 'Not Found.');
  return file;
}

/** Two parts, the description and the file. They are cut as bytes: read as text, the file would be spoilt. */
function uploadOf(body: Buffer, contentType = ''): Omit<NewFile, 'path'> {
  const border = `\r\n--${/boundary=(\S+)/.exec(contentType)?.[1]}`;
  const blankLine = '\r\n\r\n';
  const [middle, end] = [body.indexOf(border), body.lastIndexOf(`${border}--`)];
  if (middle < 0 || end <= middle) throw malformed('Not a multipart upload.');
  const description = parseJson(String(body.subarray(body.indexOf(blankLine), middle)));
  return {
    bytes: body.subarray(body.indexOf(blankLine, middle) + blankLine.length, end),
    contentType: text(description.contentType) || 'application/octet-stream',
    metadata: fields(description.metadata),
  };
}

function describe(
  { path, bytes, contentType, metadata, token, updated }: StoredFile,
  bucket: string,
): object {
  const time = new Date(updated.toMillis()).toISOString();
  const size = String(bytes.length);
  return {
    bucket,
    name: path,
    size,
    contentType,
    metadata,
    downloadTokens: token,
    timeCreated: time,
    updated: time,
  };
}
