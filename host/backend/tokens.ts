import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { parseJson } from './http';
import { Refusal } from './refusal';
import type { Caller, Services } from './services';

/** An ID token goes with every request; a refresh token buys the next one. */
type Use = 'id' | 'refresh';

export const lifetimeSeconds = { id: 3600, refresh: 365 * 24 * 3600 } as const;

const encoded = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');
const nowSeconds = () => Math.floor(Date.now() / 1000);

/** The key is kept with the documents, so that a restart signs nobody out. */
function signature({ documents }: Services, text: string): string {
  const path = '_keys/tokens';
  if (!documents.get(path)) documents.commit([{ path, data: { key: randomBytes(32).toString('hex') } }]);
  return createHmac('sha256', String(documents.get(path)?.key))
    .update(text)
    .digest('base64url');
}

export function tokenFor(services: Services, { uid, email }: Caller, use: Use = 'id'): string {
  const iat = nowSeconds();
  const claims = { sub: uid, user_id: uid, email, use, iat, exp: iat + lifetimeSeconds[use] };
  const text = `${encoded({ alg: 'HS256', typ: 'JWT' })}.${encoded(claims)}`;
  return `${text}.${signature(services, text)}`;
}

/** Nobody for a token that is forged, has run out or is meant for the other use. */
export function ownerOf(services: Services, token: string, use: Use = 'id'): Caller | null {
  const [header, body = '', signed = ''] = token.split('.');
  const [given, due] = [Buffer.from(signed), Buffer.from(signature(services, `${header}.${body}`))];
  if (given.length !== due.length || !timingSafeEqual(given, due)) return null;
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
