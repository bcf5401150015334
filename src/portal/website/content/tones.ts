/** The colours of a card: its ground and what stands out on it. */
export interface Tone {
  readonly soft: string;
  readonly accent: string;
}

/** Programmes deepen in colour as learners grow. */
export const kids: Tone = { soft: 'var(--ql-kids-soft)', accent: 'var(--ql-kids-ink)' };
export const mint: Tone = { soft: 'var(--ql-mint)', accent: 'var(--ql-teal-ink)' };
export const teal: Tone = { soft: 'var(--ql-teal-tint)', accent: 'var(--ql-teal-ink)' };
export const navy: Tone = { soft: 'var(--ql-navy-tint)', accent: 'var(--ql-navy)' };
export const sun: Tone = { soft: 'var(--ql-warn-bg)', accent: 'var(--ql-sun-ink)' };
