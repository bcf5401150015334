import type { Learner } from '../context';

interface Clip {
  readonly key: string;
  readonly limit: number;
  readonly more: string;
  readonly less: string;
}

/** For the part `clipped`. One long text at a time shows whole. */
export function clipped({ page, rules }: Learner, whole: string, { key, limit, more, less }: Clip) {
  const short = rules.sessions.preview(whole, limit);
  const isExpanded = page.state.sExpandKey === key;
  return {
    text: isExpanded ? whole : short.text,
    isExpanded,
    link: short.clipped ? (isExpanded ? less : more) : '',
    toggle: () => page.setState({ sExpandKey: isExpanded ? '' : key }),
  };
}
