/** A preview or an outcome appears below a long form, out of sight of whoever pressed the button in the footer. */
export function reveal(id: string): void {
  globalThis.document?.getElementById(id)?.scrollIntoView({ block: 'start' });
}
