import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { WorkFile } from '../../../records';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import type { Change } from '../core/store';
import { demoFileError, demoFileMime } from './files';

/** What the records say of a chosen file that is on its way into the device's files. */
interface ChosenWorkFile {
  readonly described: WorkFile;
  /** The entry that later finds the bytes under the path. */
  readonly entry: Change;
}

export function chosenFile(core: Core, file: Blob, assignment: boolean, storagePath: string): ChosenWorkFile {
  const error = demoFileError(core, fields(file), assignment);
  if (error) throw refusal(error);
  const fileName = text(fields(file).name);
  const contentType = demoFileMime(fileName, file.type);
  return {
    described: { storagePath, fileName, contentType, fileSize: file.size },
    entry: {
      collection: 'demoFiles',
      key: storagePath,
      record: { local: true, mime: contentType, name: fileName, size: file.size },
    },
  };
}

/** Keeps the bytes, then the records that name them; when the records fail, the bytes are removed again. */
export async function keepWithFile(core: Core, path: string, bytes: Blob, commit: () => void): Promise<void> {
  const { files } = core.environment;
  await files.write(path, bytes);
  try {
    commit();
  } catch (error) {
    await files.remove(path).catch(() => undefined);
    throw error;
  }
}
