/**
 * Registers the `image-slot` element, which builds its children from its attributes alone.
 * Entering the document and a change of an observed attribute both lead to `show`, which replaces
 * whatever was inside: an image with an optional credit line if there is an address, otherwise the
 * caption. An image that fails to load gives way to the caption as well. The style sheet puts all
 * children into one grid cell, so the credit lies over the image.
 */
const style = document.createElement('style');
// Without specificity, so that any rule of a page prevails.
style.textContent = `
:where(image-slot) {
  position: relative; display: grid; grid-template: minmax(0, 1fr) / minmax(0, 1fr); overflow: hidden;
  min-height: 6rem; background: var(--ql-navy-tint, #eef0fa); color: var(--ql-muted, #5b6280);
}
:where(image-slot[shape="rounded"]) { border-radius: 16px }
:where(image-slot[shape="circle"]) { border-radius: 50%; aspect-ratio: 1 }
:where(image-slot[shape="pill"]) { border-radius: 999px }
:where(image-slot > *) { grid-area: 1 / 1 }
:where(image-slot > img) { width: 100%; height: 100% }
:where(image-slot > span) { place-self: center; padding: 12px; font-size: 14px; line-height: 1.4; text-align: center }
:where(image-slot > small) {
  place-self: end; margin: 8px; padding: 2px 8px; border-radius: 999px; background: #fffc; color: #1c2140; font-size: 12px;
}
:where(image-slot > small > a) { color: inherit }
`;
// Among rules without specificity the later one wins, so this sheet goes before those already in
// the head.
document.head.prepend(style);

/** A frame that shows its image or, while it has none, what belongs there. */
export class ImageSlot extends HTMLElement {
  /**
   * `shape` is missing here because only the style sheet reads it.
   */
  static readonly observedAttributes = ['src', 'fit', 'placeholder', 'credit', 'credit-href'];

  get src(): string {
    return this.getAttribute('src') ?? '';
  }

  set src(address: string) {
    this.setAttribute('src', address);
  }

  connectedCallback(): void {
    this.show();
  }

  /**
   * Also runs for attributes set before the element is in the document; `show` passes over those,
   * and `connectedCallback` catches up.
   */
  attributeChangedCallback(): void {
    this.show();
  }

  private show(): void {
    // Inside `x-dc` it is still part of the unread template, which must stay as it was written.
    if (!this.isConnected || this.closest('x-dc')) return;
    this.replaceChildren(...(this.src.trim() ? [this.image(), ...this.credit()] : [this.caption()]));
  }

  private image(): HTMLImageElement {
    const image = new Image();
    image.alt = this.getAttribute('placeholder') ?? '';
    image.decoding = 'async';
    image.loading = 'lazy';
    image.style.objectFit = this.getAttribute('fit') || 'cover';
    // An image that a later `show` has replaced may still fail, and must not wipe out its
    // successor.
    image.onerror = () => image.parentNode === this && this.replaceChildren(this.caption());
    // Set last, so that lazy loading and the error handler are in place before the fetch can
    // begin.
    image.src = this.src;
    return image;
  }

  private caption(): HTMLSpanElement {
    const caption = document.createElement('span');
    caption.textContent = this.getAttribute('placeholder');
    return caption;
  }

  private credit(): HTMLElement[] {
    const credit = this.getAttribute('credit')?.trim();
    if (!credit) return [];
    const line = document.createElement('small');
    const address = this.getAttribute('credit-href')?.trim() ?? '';
    // Other addresses, relative ones included, leave the credit as plain text.
    if (/^https?:\/\//i.test(address)) {
      const link = document.createElement('a');
      Object.assign(link, { href: address, target: '_blank', rel: 'noopener', textContent: credit });
      line.append(link);
    } else line.textContent = credit;
    return [line];
  }
}

customElements.define('image-slot', ImageSlot);
