/**
 * The portal's document is a megabyte of text. A browser decodes and parses it markedly faster when all of it is ASCII,
 * and compressed it is hardly larger.
 */

const scriptOrMarkup = /(<script\b[^>]*>)([\s\S]*?)(?=<\/script>)|\P{ASCII}/gu;
const cut = /<\/script><script [^>]*data-name="[^"]*">/g;
const carriesMarkup = /type="text\/x-dc-(?:template|include)"/;

export function asciiDocument(html: string): string {
  return html.replace(scriptOrMarkup, (letter, tag: string | undefined, inside: string) => {
    if (!tag) return reference(letter);
    return tag + (carriesMarkup.test(tag) ? asciiTemplate(inside) : asciiScript(inside));
  });
}

/** A browser reads many short scripts much faster than a long one, for which it makes ever larger room. */
export function inPieces(html: string): string {
  return html.replace(
    /(<script [^>]*data-name="[^"]*">)([\s\S]*?)<\/script>/g,
    (_, tag: string, text: string) => text.replace(/[\s\S]{1,16000}/g, (piece) => `${tag}${piece}</script>`),
  );
}

/** The text as it was written, for whoever searches a built file for words. */
export function unescaped(text: string): string {
  return text
    .replace(cut, '')
    .replace(/\\u([\da-f]{4})|&#(\d+);/gi, (_, unit?: string, point?: string) =>
      String.fromCodePoint(unit ? Number.parseInt(unit, 16) : Number(point)),
    );
}

const reference = (letter: string) => `&#${letter.codePointAt(0)};`;

/** In a style and in an expression a character reference would not be read. */
function asciiTemplate(template: string): string {
  return template.replace(
    /(<style\b[\s\S]*?<\/style>|\{\{[\s\S]*?\}\})|\P{ASCII}/gu,
    (letter, literal?: string) => literal ?? reference(letter),
  );
}

export function asciiScript(code: string): string {
  return code.replace(/[\u0080-\uffff]/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`);
}
