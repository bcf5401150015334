/** The floor of a keystroke: the changes that a key makes in the document, made without any of the page's script. */

/** Runs in the page. From now on its timers stand still; the answer holds what the last key has changed. */
export function recordKeys(): { changes: MutationRecord[]; recorder: MutationObserver } {
  const changes: MutationRecord[] = [];
  const recorder = new MutationObserver((records) => changes.push(...records));
  const all = { subtree: true, childList: true, attributeOldValue: true, characterDataOldValue: true };
  recorder.observe(document.body, all);
  for (const type of ['beforeinput', 'click']) addEventListener(type, () => changes.splice(0), true);
  Object.assign(globalThis, { setTimeout: () => 0 });
  return { changes, recorder };
}

/** Runs in the page, which hears no key any more: each takes back the recorded changes, or makes them again. */
export function replayKeys({ changes, recorder }: ReturnType<typeof recordKeys>): void {
  recorder.disconnect();
  const toggles = changes.map((change) => {
    const { target, attributeName: name, nextSibling } = change;
    let other = change.oldValue;
    let [there, away] = [change.addedNodes, change.removedNodes];
    return () => {
      const wanted = other;
      if (target instanceof CharacterData) {
        other = target.data;
        target.data = wanted ?? '';
      } else if (name && target instanceof Element) {
        other = target.getAttribute(name);
        if (wanted === null) target.removeAttribute(name);
        else target.setAttribute(name, wanted);
      }
      for (const node of there) target.removeChild(node);
      for (const node of away) target.insertBefore(node, nextSibling);
      [there, away] = [away, there];
    };
  });
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => {
    for (const toggle of toggles.reverse()) toggle();
  };
  // At the moments at which the page draws: after a letter's frame, and right after a click.
  const replay = (event: Event) => {
    event.stopImmediatePropagation();
    if (event.type === 'click') port2.postMessage(null);
    else requestAnimationFrame(() => port2.postMessage(null));
  };
  for (const type of ['input', 'click']) addEventListener(type, replay, true);
}
