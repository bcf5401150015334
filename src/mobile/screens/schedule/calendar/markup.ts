import { link, ownFact } from '../../../ui/blocks';
import { type Html, html } from '../../../ui/html';
import type { AgendaEvent } from './agenda';

/** A session as a button into its screen, in either calendar. */
export function eventButton(event: AgendaEvent, style: string, prefix = '', box = ''): Html {
  const { id, status, time, classId, facts } = event;
  const details = facts.map((words, index) => html`${index > 0 ? ' · ' : prefix}${ownFact(words)}`);
  return html`<button type="button" class="${style} ${status}" style="${box}" ${link('session', { id })}><b>${time}</b><span>${classId}</span><small>${details}</small></button>`;
}

/** New content in place of the old; the focus stays on the button of the same meaning. */
export function replaceContent(host: Element | null, content: Html): void {
  if (!host) return;
  const meaning = (element: HTMLElement) => JSON.stringify(element.dataset);
  const { activeElement } = document;
  const focused =
    activeElement instanceof HTMLElement && host.contains(activeElement) && meaning(activeElement);
  host.innerHTML = content.toString();
  if (!focused) return;
  const same = [...host.querySelectorAll('button')].find((button) => meaning(button) === focused);
  same?.focus({ preventScroll: true });
}
