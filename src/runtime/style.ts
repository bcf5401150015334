type Declaration = readonly [name: string, value: string];

const declaration = /([\w-]+)\s*:\s*((?:"[^"]*"|'[^']*'|\([^)]*\)|[^;])*)/g;

function declarationsOf(css: string): Declaration[] {
  return Array.from(css.matchAll(declaration), ([, name = '', value = '']) => [name, value.trim()]);
}

/** Declarations that can overrule each other, such as `padding` and `padding-left`, by their common first word. */
function families(css: string): Map<string, Declaration[]> {
  const found = new Map<string, Declaration[]>();
  for (const one of declarationsOf(css)) {
    const family = one[0].startsWith('-') ? one[0] : one[0].replace(/-.*/, '');
    found.set(family, [...(found.get(family) ?? []), one]);
  }
  return found;
}

function declare(style: CSSStyleDeclaration, [name, value]: Declaration, always = false): void {
  const plain = value.replace(/\s*!important$/i, '');
  style.setProperty(name, plain, always || plain !== value ? 'important' : '');
}

/** Changes what the template itself has changed; other scripts write transforms and widths into the same `style`. */
export function changeStyle(style: CSSStyleDeclaration, css: string, before: string): void {
  const old = families(before);
  const now = families(css);
  for (const [family, declarations] of old) {
    if (String(now.get(family)) === String(declarations)) now.delete(family);
    else for (const [name] of declarations) style.removeProperty(name);
  }
  for (const declarations of now.values()) for (const one of declarations) declare(style, one);
}

let sheet: CSSStyleSheet | null = null;
const rules = new Map<string, string>();

/** The mark that gives an element these declarations while it is hovered or focused, over its own `style`. */
export function stateMark(state: 'hover' | 'focus', css: string): string {
  const key = `${state} ${css}`;
  let mark = rules.get(key);
  if (mark) return mark;
  mark = String(rules.size + 1);
  rules.set(key, mark);
  sheet ??= document.head.appendChild(document.createElement('style')).sheet;
  // Focus rules follow the hover rules, so that a hovered field still shows its focus.
  const at = state === 'hover' ? 0 : (sheet?.cssRules.length ?? 0);
  sheet?.insertRule(`[data-style-${state}="${mark}"]:${state}{}`, at);
  const rule = sheet?.cssRules[at];
  if (rule instanceof CSSStyleRule) for (const one of declarationsOf(css)) declare(rule.style, one, true);
  return mark;
}
