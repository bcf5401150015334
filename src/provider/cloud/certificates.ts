/** Only the server writes certificates. A file waits in a staging area until `certAttach` has checked it. */
import { newId } from '../../common/id';
import type { CertificateRow, Cursor } from '../contract';
import type { Cloud } from './core/cloud';
import { loaded } from './core/errors';
import type { Room } from './core/operations';

/**
 * The loop stops after this many pages even when a cursor is left, so at the default limit of 50 a
 * list asks for at most 10 × 50 = 500 rows.
 */
const mostPages = 10;

export function certificates(cloud: Cloud) {
  return {
    async listCertificates(scope) {
      cloud.needDb();
      const rows: CertificateRow[] = [];
      let cursor: Cursor;
      for (let read = 0; read < mostPages; read++) {
        // A limit of 0 also becomes 50. The cursor stands after the spread so that it replaces one
        // in `scope`; otherwise every pass would read that same page.
        const page = await cloud.data.listCertificatesPage({ ...scope, limit: scope?.limit || 50, cursor });
        rows.push(...page.rows);
        cursor = page.next;
        if (!cursor) break;
      }
      return rows;
    },

    async listCertificatesPage(query) {
      const page = await cloud.data.callReadOp('certList', query ?? {});
      // A missing answer becomes an empty last page: the null cursor is what ends the loop in
      // `listCertificates`.
      return { rows: page?.rows ?? [], next: page?.next ?? null };
    },

    async certUpload(certId, file) {
      const bucket = cloud.needBucket();
      const rules = loaded(globalThis.OECertOps, 'Thiếu module chứng nhận.');
      const check = file ? rules.checkFile({ contentType: file.type, size: file.size }) : null;
      // Without a file there is no check to give a reason, so the default text for an empty file
      // is thrown. Nothing has been uploaded by then.
      if (!check?.ok) throw new Error(check?.reason ?? 'Tệp rỗng.');
      const path = rules.uploadPath(certId, newId('', 6), file.type);
      await bucket.upload(path, file, file.type);
      // The caller needs this path, since nothing here ties the file to the certificate.
      return path;
    },

    certHistory: (certId) => cloud.data.callReadOp('certHistory', { certId }),
    certSave: (input) => cloud.data.callTrustedOp('certSave', input),
    certAttach: (input) => cloud.data.callTrustedOp('certAttach', input),
    certPublish: (input) => cloud.data.callTrustedOp('certPublish', input),
    certRevoke: (input) => cloud.data.callTrustedOp('certRevoke', input),
  } satisfies Room;
}
