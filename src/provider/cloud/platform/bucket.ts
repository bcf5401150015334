import { codeOf } from '../core/errors';
import type { Backend } from './backend';
import type { Visit } from './visit';

/** The centre's stored files, for the length of one account's visit. */
export function openBucket({ library: { storage }, bucket }: Backend, visit: Visit) {
  const at = (path: string) => storage.ref(bucket, path);
  return {
    bytes: (path: string) => visit.during(() => storage.getBytes(at(path))),
    address: (path: string) => visit.during(() => storage.getDownloadURL(at(path))),

    async upload(path: string, content: Blob | ArrayBuffer, contentType: string): Promise<void> {
      await visit.during(() => storage.uploadBytes(at(path), content, { contentType }));
    },

    async has(path: string): Promise<boolean> {
      try {
        await visit.during(() => storage.getMetadata(at(path)));
        return true;
      } catch (error) {
        if (codeOf(error).includes('object-not-found')) return false;
        throw error;
      }
    },
  };
}

export type Bucket = ReturnType<typeof openBucket>;
