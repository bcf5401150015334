import type { Expression } from '../../../src/runtime/expression';
import {
  isElement,
  isHint,
  loopVariable,
  type Mixed,
  parseTemplate,
  type TemplateElement,
  type TemplateNode,
} from '../../../src/runtime/template';

/**
 * A template as TypeScript statements that read from `view` what the page would read, and hand it to the functions of
 * `uses.ts`. Each stands on the line of its `{{ }}`, so the compiler's line numbers are the template's.
 */
export function statementsOf(template: string): string {
  const writer = new Writer(template);
  writer.nodes(parseTemplate(template), []);
  return writer.code;
}

/** The variables of the loops around, outermost first. */
type Loops = readonly string[];

class Writer {
  code = '';
  /** The place in the template up to which its line breaks have been written out. */
  private at = 0;

  constructor(private readonly template: string) {}

  nodes(nodes: readonly TemplateNode[], loops: Loops): void {
    for (const node of nodes) {
      if (!isElement(node)) this.each('text', node, loops);
      else if (node.tag === 'sc-if') this.condition(node, loops);
      else if (node.tag === 'sc-for') this.loop(node, loops);
      else this.element(node, loops);
    }
  }

  private condition({ attributes, children }: TemplateElement, loops: Loops): void {
    // A condition may ask through what is absent: `row.file.name` then also vouches for `row.file`.
    const value = this.whole('value', attributes.get('value'), loops, '?.');
    this.code += `if (${value}) { `;
    this.nodes(children, loops);
    this.code += '} ';
  }

  private loop(loop: TemplateElement, loops: Loops): void {
    const list = this.whole('list', loop.attributes.get('list'), loops);
    const inside = [...loops, loopVariable(loop)];
    this.code += `for (const ${variable(loopVariable(loop), inside)} of use.list(${list})) { `;
    this.nodes(loop.children, inside);
    this.code += '} ';
  }

  private element({ attributes, children }: TemplateElement, loops: Loops): void {
    for (const [name, parts] of attributes) {
      if (isHint(name)) continue;
      if (/^on/i.test(name)) {
        const handler = this.whole(name, parts, loops);
        this.code += `use.handler('${name.slice(2).toLowerCase()}', ${handler}); `;
      } else this.each('attribute', parts, loops);
    }
    this.nodes(children, loops);
  }

  private each(use: 'text' | 'attribute', parts: Mixed, loops: Loops): void {
    for (const part of parts) {
      if (typeof part === 'string') continue;
      this.moveTo(part.at);
      this.code += `use.${use}(${written(part.expression, loops, '.')}); `;
    }
  }

  /** The value of an attribute that makes no sense as a text. */
  private whole(name: string, [only, more]: Mixed = [], loops: Loops, dot: Dot = '.'): string {
    if (typeof only !== 'object' || more) {
      // The parser gives positions only for {{ }}, so a plain attribute is searched for in the text.
      const start = `${name}="${typeof only === 'string' ? only : ''}`;
      this.moveTo(Math.max(this.at, this.template.indexOf(start, this.at)));
      const line = this.code.split('\n').length;
      throw new Error(`Line ${line} of the template: "${name}" must be one {{ }} and no more`);
    }
    this.moveTo(only.at);
    return written(only.expression, loops, dot);
  }

  private moveTo(at: number): void {
    this.code += this.template.slice(this.at, at).replace(/[^\n]+/g, '');
    this.at = at;
  }
}

type Dot = '.' | '?.';

function written(expression: Expression, loops: Loops, dot: Dot): string {
  switch (expression.kind) {
    case 'literal':
      return JSON.stringify(expression.value) ?? 'undefined';
    case 'not':
      return `!(${written(expression.of, loops, '?.')})`;
    case 'equal':
      return `${written(expression.left, loops, '?.')} === ${written(expression.right, loops, '?.')}`;
    case 'path': {
      const [first = '', ...members] = expression.path;
      const start = loops.includes(first) ? variable(first, loops) : `view.${first}`;
      return start + members.map((name) => member(name, dot)).join('');
    }
  }
}

/** Numbered, since a loop may be called `class`, or like the loop whose row it reads its list from. */
const variable = (name: string, loops: Loops) => `${name}$${loops.lastIndexOf(name) + 1}`;

function member(name: string, dot: Dot): string {
  if (/^[a-z_$][\w$]*$/i.test(name)) return dot + name;
  return `${dot === '.' ? '' : dot}[${/^\d+$/.test(name) ? name : JSON.stringify(name)}]`;
}
