import { encoded, isSigned, newKey, signed } from '../signing';
import { parseJson } from './http';
import { Refusal } from './refusal';
import type { Caller, Services } from './services';

/** An ID token goes with every request; a refresh token buys the next one. */
type Use = 'id' | 'refresh';

export const lifetimeSeconds = { id: 3600, refresh: 365 * 24 * 3600 } as const;

const nowSeconds = () => Math.floor(Date.now() / 1000);

/** The key is kept with the documents, so that a restart signs nobody out. */
function keyOf({ documents }: Services): string {
  const path = '_keys/tokens';
  if (!documents.get(path)) documents.commit([{ path, data: { key: newKey() } }]);
  return String(documents.get(path)?.key);
}

export function tokenFor(services: Services, { uid, email }: Caller, use: Use = 'id'): string {
  const iat = nowSeconds();
  const claims = { sub: uid, user_id: uid, email, use, iat, exp: iat + lifetimeSeconds[use] };
  const text = `${encoded({ alg: 'HS256', typ: 'JWT' })}.${encoded(claims)}`;
  return signed(keyOf(services), text);
}

/** Nobody for a token that is forged, has run out or is meant for the other use. */
export function ownerOf(services: Services, token: string, use: Use = 'id'): Caller | null {
  if (!isSigned(keyOf(services), token)) return null;
  const [, body = ''] = token.split('.');
  const claims = parseJson(String(Buffer.from(body, 'base64url')));
  if (claims.use !== use || Number(claims.exp) < nowSeconds()) return null;
  return { uid: String(claims.sub), email: String(claims.email) };
}

/** Who sends an `Authorization` header; a visitor sends none. A bad token is refused, so that the client renews it. */
export function callerOf(services: Services, authorization: string | undefined): Caller | null {
  if (!authorization) return null;
  const caller = ownerOf(services, authorization.trim().replace(/^(Bearer|Firebase) /, ''));
  if (!caller) throw new Refusal('unauthenticated', 'Phiên đã hết. Đăng nhập lại.');
  return caller;
}
