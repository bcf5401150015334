/*
 * Asks for the list of one student's certificates and picks one by id, so an id missing from that
 * student's list gives undefined.
 */
import type { CertificateRow, DataOperations } from '../../../provider/contract';
import type { Certificate, User } from '../../../records';

/** The certificate as it stands now. */
export async function storedCertificate(
  data: DataOperations,
  studentUid: User['uid'],
  certId: Certificate['id'],
): Promise<CertificateRow | undefined> {
  return (await data.listCertificates({ studentUid })).find(({ id }) => id === certId);
}
