/**
 * Brings the element's content in line with the markup and leaves alone what is the same already. Rebuilding the
 * whole page for each lesson is too slow on a phone.
 */
export function patch(element: Element, markup: string): void {
  const template = document.createElement('template');
  template.innerHTML = markup;
  patchChildren(element, template.content);
}

function patchChildren(old: Node, fresh: Node): void {
  const wanted = [...fresh.childNodes];
  for (const [index, next] of wanted.entries()) {
    const present = old.childNodes[index];
    if (!present) old.appendChild(next);
    else if (present.nodeName !== next.nodeName) old.replaceChild(next, present);
    else patchNode(present, next);
  }
  while (old.childNodes.length > wanted.length) old.lastChild?.remove();
}

function patchNode(old: Node, fresh: Node): void {
  if (old instanceof Element && fresh instanceof Element) {
    patchAttributes(old, fresh);
    patchChildren(old, fresh);
    patchField(old, fresh);
  } else if (old.nodeValue !== fresh.nodeValue) {
    old.nodeValue = fresh.nodeValue;
  }
}

function patchAttributes(old: Element, fresh: Element): void {
  for (const name of old.getAttributeNames()) if (!fresh.hasAttribute(name)) old.removeAttribute(name);
  for (const { name, value } of fresh.attributes) {
    if (old.getAttribute(name) !== value) old.setAttribute(name, value);
  }
}

/** What the user typed or ticked belongs to the lesson they have left. */
export function patchField(old: Element, fresh: Element): void {
  if (old instanceof HTMLInputElement && fresh instanceof HTMLInputElement) {
    if (old.type !== 'file' && old.value !== fresh.value) old.value = fresh.value;
    if (old.checked !== fresh.checked) old.checked = fresh.checked;
  } else if (
    (old instanceof HTMLTextAreaElement && fresh instanceof HTMLTextAreaElement) ||
    (old instanceof HTMLSelectElement && fresh instanceof HTMLSelectElement)
  ) {
    if (old.value !== fresh.value) old.value = fresh.value;
  }
}
