/** A new id: the prefix, then the current time and some random characters in base 36. */
export function newId(prefix: string, randomDigits: number): string {
  const digits = Array.from({ length: randomDigits }, () => Math.floor(Math.random() * 36).toString(36));
  return prefix + Date.now().toString(36) + digits.join('');
}
