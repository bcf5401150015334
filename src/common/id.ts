/** A new id: the prefix, then the current time and some random characters in base 36. */
export function newId(prefix: string, randomDigits: number): string {
  const digits = Array.from({ length: randomDigits }, () => Math.floor(Math.random() * 36).toString(36));
  return prefix + Date.now().toString(36) + digits.join('');
}

/** A version 4 UUID. `crypto.randomUUID` is missing in old web views, and on a phone that reaches the demo over http. */
export function randomUuid(): string {
  const [variant = 0, ...random] = crypto.getRandomValues(new Uint8Array(31));
  return 'xxxxxxxx-xxxx-4xxx-vxxx-xxxxxxxxxxxx'.replace(/[xv]/g, (place) =>
    (place === 'v' ? 8 + (variant % 4) : (random.pop() ?? 0) % 16).toString(16),
  );
}
