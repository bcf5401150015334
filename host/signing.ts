import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

export const newKey = (): string => randomBytes(32).toString('hex');

export const encoded = (part: object): string => Buffer.from(JSON.stringify(part)).toString('base64url');

/** The text with its signature after a dot. */
export function signed(key: string, text: string): string {
  return `${text}.${createHmac('sha256', key).update(text).digest('base64url')}`;
}

export function isSigned(key: string, token: string): boolean {
  const given = Buffer.from(token);
  const due = Buffer.from(signed(key, token.slice(0, token.lastIndexOf('.'))));
  return given.length === due.length && timingSafeEqual(given, due);
}
