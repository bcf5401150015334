import { fields } from '../../common/record';
import { text } from '../../common/text';
import type { WorkFile } from '../../records';
import type { Core } from './core';
import { refusal } from './failure';
import { demoFileError, demoFileMime, localFile } from './files';
import type { Change } from './store';

/** A chosen file on its way into the device's files, with what the records say of it. */
export interface ChosenWorkFile {
  readonly file: Blob;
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
    file,
    described: { storagePath, fileName, contentType, fileSize: file.size },
    entry: {
      collection: 'demoFiles',
      key: storagePath,
      record: { local: true, mime: contentType, name: fileName, size: file.size },
    },
  };
}

/** Keeps the bytes, then the records that name them; when the records fail, the device gets its room back. */
export async function keepWithFile(core: Core, chosen: ChosenWorkFile, commit: () => void): Promise<void> {
  const { storagePath } = chosen.described;
  await localFile(core, storagePath, chosen.file);
  try {
    commit();
  } catch (error) {
    await core.environment.files.remove(storagePath).catch(() => undefined);
    throw error;
  }
}
