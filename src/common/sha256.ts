/** The SHA-256 of the bytes, or of a text's UTF-8 bytes, as 64 lower-case hexadecimal digits. */
export async function sha256Of(content: ArrayBuffer | Uint8Array | string): Promise<string> {
  if (!globalThis.crypto?.subtle) throw new Error('Chưa kiểm tra được tệp. Mở trang qua HTTPS rồi thử lại.');
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : new Uint8Array(content);
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
