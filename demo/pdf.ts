/** One page: a heading and the lines below it. Only plain English letters, which every PDF reader has a font for. */
export interface Page {
  readonly title: string;
  readonly lines: readonly string[];
}

interface Layout {
  readonly width: number;
  readonly height: number;
  readonly titleSize: number;
  readonly textSize: number;
  readonly frame?: true;
}

/** A sheet of paper, a slide and a certificate, in points. */
const layouts = {
  sheet: { width: 595, height: 842, titleSize: 18, textSize: 12 },
  slide: { width: 960, height: 540, titleSize: 40, textSize: 24 },
  certificate: { width: 842, height: 595, titleSize: 34, textSize: 17, frame: true },
} satisfies Record<string, Layout>;

/**
 * Builds the whole file as text: first the list of objects, then documentOf adds their offsets and
 * the trailer. An object's number is its place in the list plus one, so the order of catalog, page
 * list and two fonts is fixed: 2 0 R, 3 0 R and 4 0 R are written out by hand. With no pages the
 * result has /Count 0 and an empty /Kids.
 */
export function pdf(kind: keyof typeof layouts, pages: readonly Page[]): Buffer {
  const layout: Layout = layouts[kind];
  // Four objects come first and each page takes two, itself and its content. Index 0 is object 5
  // with content 6, index 1 is object 7 with content 8. Another shared object before the pages
  // means raising the 5.
  const pageNumber = (index: number): number => 5 + index * 2;
  const kids = pages.map((_, index) => `${pageNumber(index)} 0 R`).join(' ');
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${kids}] /MediaBox [0 0 ${layout.width} ${layout.height}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica-Bold >>',
    ...pages.flatMap((page, index) => {
      const content = drawing(page, layout);
      const fonts = '/Resources << /Font << /Text 3 0 R /Bold 4 0 R >> >>';
      return [
        `<< /Type /Page /Parent 2 0 R ${fonts} /Contents ${pageNumber(index) + 1} 0 R >>`,
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ];
    }),
  ];
  // Latin-1 writes one byte per character, which makes content.length and the offsets in
  // documentOf, both counted in characters, right as byte counts.
  return Buffer.from(documentOf(objects), 'latin1');
}

function drawing({ title, lines }: Page, { width, height, titleSize, textSize, frame }: Layout): string {
  const margin = frame ? 84 : 56;
  // The frame stands 36 points in from each edge, hence 72 less each way: 770 by 523 on a
  // certificate.
  const border = frame ? `0.07 0.48 0.45 RG 3 w 36 36 ${width - 72} ${height - 72} re S\n` : '';
  const top = height - margin - titleSize;
  const text = lines.map((line) => `${literal(line)} Tj T*`).join('\n');
  return `${border}BT /Bold ${titleSize} Tf ${margin} ${top} Td ${literal(title)} Tj
/Text ${textSize} Tf ${textSize * 1.6} TL 0 ${-titleSize * 1.5} Td
${text}
ET`;
}

function literal(text: string): string {
  // Space to tilde is the printable ASCII range, so an accent, a curly quote, a tab or a line
  // break throws. Backslash and parentheses pass, but are escaped below because they have a
  // meaning inside a PDF string.
  if (/[^ -~]/.test(text)) throw new Error(`The PDF has no letters for: ${text}`);
  return `(${text.replace(/[\\()]/g, '\\$&')})`;
}

/** The objects one after another, and the table that says at which byte each begins. */
function documentOf(objects: readonly string[]): string {
  // Grows while the map below runs, so its length before each append is where that object begins;
  // the first begins at 9, right after this header. Once the map is done, the length is where the
  // xref table begins, which startxref needs.
  let body = '%PDF-1.4\n';
  const starts = objects.map((object, index) => {
    const start = body.length;
    body += `${index + 1} 0 obj\n${object}\nendobj\n`;
    // An xref entry is exactly 20 bytes long, so both the padding to ten digits and the space
    // before the line break are needed.
    return `${String(start).padStart(10, '0')} 00000 n \n`;
  });
  // One more than the objects, for the free entry 0 that opens the table.
  const size = objects.length + 1;
  return `${body}xref\n0 ${size}\n0000000000 65535 f \n${starts.join('')}trailer
<< /Size ${size} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`;
}
