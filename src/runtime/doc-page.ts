const style = document.createElement('style');
// 210 × 297 mm is A4, the size of all the centre's prints.
style.textContent = `
doc-page { display: grid; justify-content: center; gap: 24px; padding: 24px 12px; zoom: var(--doc-page-zoom, 1) }
doc-page > * {
  position: relative; box-sizing: border-box; width: 210mm; height: 297mm; overflow: hidden;
  background: #fff; box-shadow: 0 2px 16px #1c214033;
}
@page { size: A4; margin: 0 }
@media print {
  html, body { margin: 0; padding: 0; background: none }
  doc-page { display: block; padding: 0; zoom: 1; print-color-adjust: exact; -webkit-print-color-adjust: exact }
  doc-page > * { box-shadow: none; break-inside: avoid }
  doc-page > * + * { break-before: page }
}
`;
document.head.append(style);

/** A sheet and the ground beside it, in pixels; a narrower window shows the sheets smaller. */
const sheetWidth = 820;

/** A document whose children are its pages, each printed on a sheet of its own. */
export class DocPage extends HTMLElement {
  private readonly fit = () => {
    const zoom = Math.min(1, document.documentElement.clientWidth / sheetWidth);
    this.style.setProperty('--doc-page-zoom', String(zoom));
  };

  connectedCallback(): void {
    addEventListener('resize', this.fit);
    this.fit();
  }

  disconnectedCallback(): void {
    removeEventListener('resize', this.fit);
  }
}

customElements.define('doc-page', DocPage);
