/** The server's two HTTP functions that carry learners' work and certificates, where a callable would be too small. */
import { fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { failure } from '../core/errors';
import { type Backend, region } from './backend';

export interface FileRequest {
  readonly name: 'learnerWorkFile' | 'certificateFile';
  readonly headers: Readonly<Record<string, string>>;
  /** Makes it an upload. */
  readonly body?: ArrayBuffer;
  /** Whose token goes along. */
  readonly uid: string;
  /** Throws once the answer is no longer wanted. */
  readonly check: () => void;
  /** The message for the server's refusal. */
  readonly refusal: (code: string) => string;
}

export async function askFileFunction(backend: Backend, request: FileRequest): Promise<Response> {
  const { name, headers, body, uid, check, refusal } = request;
  const account = backend.accounts.currentUser;
  const projectId = text(backend.app.options.projectId);
  // The project's id becomes part of the host that receives the token.
  if (account?.uid !== uid || !/^[a-z][a-z0-9-]{3,62}$/.test(projectId))
    throw failure('stale', 'Phiên đã đổi.');
  const token = await account.getIdToken();
  check();
  const response = await fetch(`https://${region}-${projectId}.cloudfunctions.net/${name}`, {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: `Bearer ${token}`, ...headers },
    body,
    credentials: 'omit',
    cache: 'no-store',
    redirect: 'error',
  });
  check();
  if (response.ok) return response;
  const code = text((await answerOf(response)).code) || 'internal';
  throw failure(code, refusal(code));
}

export async function answerOf(response: Response): Promise<Unread> {
  return fields(await response.json().catch(() => null));
}
