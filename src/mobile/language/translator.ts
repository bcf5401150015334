/** Turns a Vietnamese text into English by a dictionary; `english/index.ts` says how its entries are written. */

type Dictionary = Readonly<Record<string, string>>;

interface Pattern {
  readonly source: string;
  readonly english: string;
  /** The longest stretch between the holes. A text without it is turned away before any expression is made. */
  readonly clue: string;
  expression?: RegExp;
}

const hole = /\{[#*,]?\}/g;

/** What a longer text is put together from: first its dotted parts, then its sentences. */
const joints = [
  { mark: '·', part: /[^·]+/g },
  { mark: '. ', part: /.+?(?:[.?](?= )|$)/g },
];

const longer = (a: string, b: string) => (b.length > a.length ? b : a);

const mostRemembered = 5000;

/** The translation keeps the white space around the text. A text that the dictionary does not know comes back as it is. */
export function translator(dictionary: Dictionary): (text: string) => string {
  const entries = new Map(Object.entries(dictionary));
  // The one with the most words of its own is the most likely to be meant.
  const patterns: Pattern[] = [...entries]
    .filter(([source]) => source.includes('{'))
    .map(([source, english]) => ({ source, english, clue: source.split(hole).reduce(longer) }))
    .sort((a, b) => b.source.replace(hole, '').length - a.source.replace(hole, '').length);
  const remembered = new Map<string, string | undefined>();

  function translate(text: string): string {
    const core = text.trim();
    if (!remembered.has(core)) {
      if (remembered.size >= mostRemembered) remembered.clear();
      remembered.set(core, lookUp(core.replace(/\s+/g, ' ')));
    }
    const english = remembered.get(core);
    return english === undefined ? text : text.replace(core, () => english);
  }

  function lookUp(text: string): string | undefined {
    const exact = entries.get(text);
    if (exact !== undefined || !/\p{L}/u.test(text)) return exact;
    const fitting = patterns.filter((pattern) => text.includes(pattern.clue) && fits(pattern, text));
    const joint = joints.find(({ mark }) => text.includes(mark));
    const whole = joint && fitting.find(({ source }) => source.includes(joint.mark));
    if (joint && !whole) {
      const inParts = text.replace(joint.part, translate);
      if (inParts !== text) return inParts;
    }
    const pattern = whole ?? fitting[0];
    return pattern && filledIn(pattern, text, translate);
  }

  return translate;
}

function fits(pattern: Pattern, text: string): boolean {
  pattern.expression ??= expressionOf(pattern.source);
  const lastValue = pattern.expression.exec(text)?.pop();
  if (lastValue === undefined) return false;
  // "Lớp {}" is a label before a name. It would make half English of any phrase that merely begins like it.
  const isLabel = /^[^:{]+\{\*?\}$/.test(pattern.source);
  return !(isLabel && /^\p{Ll}/u.test(lastValue) && /[À-ỹ]/.test(lastValue));
}

function expressionOf(source: string): RegExp {
  const body = source.replace(/\{[#*,]?\}|[.*+?^$()|[\]\\]/g, (piece) => {
    if (piece === '{#}') return '(\\d+(?:[.,]\\d+)?|—)';
    return piece.length > 1 ? '(.+?)' : `\\${piece}`;
  });
  return new RegExp(`^${body}$`);
}

function filledIn(
  { english, expression }: Pattern,
  text: string,
  translate: (text: string) => string,
): string {
  const values = expression?.exec(text)?.slice(1) ?? [];
  let value = '';
  return english.replace(/\{([#*,]?|e?s)\}/g, (_, kind: string) => {
    if (kind.endsWith('s')) return value === '1' ? '' : kind;
    value = values.shift() ?? '';
    if (kind === ',') return value.split(', ').map(translate).join(', ');
    return kind === '*' ? translate(value) : value;
  });
}
