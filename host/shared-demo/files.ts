import { openingType } from '../../src/common/file-types';
import { text } from '../../src/common/text';
import { describedFile, readFileBytes } from '../../src/provider/local/files/files';
import { storageTextRecord } from '../../src/provider/local/files/openable';
import { sizes } from '../../src/provider/shared-demo/protocol';
import { asProviderSays, type Endpoint, forbidden, wholeNumber } from './input';

export function partOf(bytes: Blob, offset: unknown): Blob {
  const start = wholeNumber(offset, 0, bytes.size - 1, 'Phần tệp không đúng vị trí.');
  return bytes.slice(start, start + sizes.downloadPart);
}

/** Only for whom a record with this path opens. A stranger does not learn whether there is such a file. */
export const uploadedFile: Endpoint = async ({ core }, input) => {
  const path = text(input.path);
  if (!path || !storageTextRecord(core, path)) throw forbidden('Không có quyền hoặc chưa có tệp trên Cloud.');
  const bytes = await asProviderSays(() => readFileBytes(core, path));
  const mime = openingType(describedFile(core, path)?.mime);
  if (input.info === '1') return { cloud: bytes.size > sizes.inlineFile, size: bytes.size, mime };
  return input.offset === undefined ? bytes.slice(0, bytes.size, mime) : partOf(bytes, input.offset);
};
