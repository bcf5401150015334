import { parseJson } from '../backend/http';
import { encoded, isSigned, signed } from '../signing';

const lifetimeMs = 7 * 24 * 3_600_000;

/** The phone reads the first part, to see whose token it has kept. */
export function tokenFor(key: string, uid: string, now = Date.now()): string {
  return signed(key, encoded({ uid, expiresAtMs: now + lifetimeMs }));
}

/** Nobody for a token that is forged or has run out. */
export function ownerOf(key: string, authorization = ''): string | undefined {
  const token = authorization.replace(/^Bearer /, '');
  if (!isSigned(key, token)) return undefined;
  const [claims = ''] = token.split('.');
  const { uid, expiresAtMs } = parseJson(String(Buffer.from(claims, 'base64url')));
  return Number(expiresAtMs) > Date.now() ? String(uid) : undefined;
}
