/** A version 4 UUID. `crypto.randomUUID` is missing in old web views, and on a phone that reaches the demo over http. */
export function randomUuid(): string {
  const [variant = 0, ...random] = crypto.getRandomValues(new Uint8Array(31));
  return 'xxxxxxxx-xxxx-4xxx-vxxx-xxxxxxxxxxxx'.replace(/[xv]/g, (place) =>
    (place === 'v' ? 8 + (variant % 4) : (random.pop() ?? 0) % 16).toString(16),
  );
}
