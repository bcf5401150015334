/** What stands between `{{` and `}}`: a path into the view, a literal, a negation or a comparison. */
export type Expression =
  | { readonly kind: 'path'; readonly path: readonly string[] }
  | { readonly kind: 'literal'; readonly value: unknown }
  | { readonly kind: 'not'; readonly of: Expression }
  | { readonly kind: 'equal'; readonly left: Expression; readonly right: Expression };

/**
 * Dotted names without spaces or brackets, such as `item.title`; these skip the tokenizer.
 */
const plainPath = /^[\p{L}_$][\p{L}\p{N}_$]*(?:\.[\p{L}_$][\p{L}\p{N}_$]*)*$/u;
/**
 * Sticky, so a match must begin exactly at `lastIndex` and nothing unknown is skipped. Comparison
 * signs stand before the single `!`, or `!=` would be split. A quoted text knows no escapes.
 */
const token = /\s*(?:([!=]==?|[!.[\]])|([\p{L}_$][\p{L}\p{N}_$]*)|(\d+(?:\.\d+)?)|'([^']*)'|"([^"]*)")/uy;
const words = new Map<string, unknown>([
  ['true', true],
  ['false', false],
  ['null', null],
  ['undefined', undefined],
]);

interface Token {
  readonly sign?: string;
  readonly name?: string;
  readonly value?: unknown;
}

/**
 * `kind !== 'a'` becomes a `not` around an `equal`. `==` and `===` give the same node, so the two
 * do not differ from here on.
 */
export function parseExpression(source: string): Expression {
  const text = source.trim();
  if (plainPath.test(text) && !words.has(text)) return { kind: 'path', path: text.split('.') };
  const tokens = tokensOf(text);
  const left = operand(tokens);
  const sign = tokens.shift()?.sign;
  if (!sign) return left;
  if (!/^[!=]==?$/.test(sign)) throw new Error(`"${sign}" is not understood in {{ ${text} }}`);
  const equal: Expression = { kind: 'equal', left, right: operand(tokens) };
  if (tokens.length > 0) throw new Error(`{{ ${text} }} holds more than one comparison`);
  return sign.startsWith('!') ? { kind: 'not', of: equal } : equal;
}

/** The first name of each of its paths. */
export function namesIn(expression: Expression): string[] {
  // `a.b == c.d` gives `a` and `c`; a literal gives nothing, and a repeated name stays repeated.
  if (expression.kind === 'path') return expression.path.slice(0, 1);
  if (expression.kind === 'not') return namesIn(expression.of);
  return expression.kind === 'equal' ? [expression.left, expression.right].flatMap(namesIn) : [];
}

function tokensOf(text: string): Token[] {
  const tokens: Token[] = [];
  // The pattern is shared by all calls, and one that threw or finished leaves its position behind.
  token.lastIndex = 0;
  for (let at = 0; at < text.length; at = token.lastIndex) {
    const found = token.exec(text);
    if (!found) throw new Error(`"${text.slice(at).trim()}" is not understood in {{ ${text} }}`);
    const [, sign, name, number, single, double] = found;
    if (sign) tokens.push({ sign });
    else if (name) tokens.push({ name });
    else tokens.push({ value: number ? Number(number) : (single ?? double) });
  }
  return tokens;
}

/**
 * Takes its tokens off the front of the caller's list, which then begins with whatever follows the
 * operand. `!` binds tighter than a comparison: `!a == b` compares the negation of `a` with `b`.
 */
function operand(tokens: Token[]): Expression {
  const first = tokens.shift();
  if (first?.sign === '!') return { kind: 'not', of: operand(tokens) };
  if (!first || first.sign) throw new Error('a {{ }} lacks a name or a value');
  if (first.name === undefined) return { kind: 'literal', value: first.value };
  if (words.has(first.name)) return { kind: 'literal', value: words.get(first.name) };
  const path = [first.name];
  while (tokens[0]?.sign === '.' || tokens[0]?.sign === '[') {
    const bracket = tokens.shift()?.sign === '[';
    const member = tokens.shift();
    const key = bracket ? member?.value : member?.name;
    // Brackets take a literal and a dot takes a name: `list[0].title` becomes `list`, `0`,
    // `title`, while `list[i]` throws.
    if (key === undefined || (bracket && tokens.shift()?.sign !== ']'))
      throw new Error(`the path after "${path.join('.')}" is not understood in a {{ }}`);
    path.push(String(key));
  }
  return { kind: 'path', path };
}
