import { tabAt } from '../../common/tab-keys';

interface Tab<Key> {
  readonly key: Key;
  readonly label: string;
  /** A count or a state, after the label. */
  readonly badge?: string;
  /** The element's id, where one is needed. */
  readonly id?: string;
}

/** What the part `tabs` shows. The Tab key reaches the current one, the arrow keys the others. */
export function tabs<Key extends string>(all: readonly Tab<Key>[], current: Key, pick: (key: Key) => void) {
  const chosen = all.findIndex(({ key }) => key === current);
  return {
    items: all.map(({ key, label, badge, id }, place) => ({
      key,
      label,
      badge,
      id,
      isCurrent: place === chosen,
      tabIndex: place === Math.max(chosen, 0) ? 0 : -1,
      pick: () => {
        if (place !== chosen) pick(key);
      },
    })),
    onKey(event: KeyboardEvent): void {
      if (!(event.currentTarget instanceof Element)) return;
      const place = tabAt(keyInRow(event.key, event.currentTarget), chosen, all.length);
      const next = place === undefined ? undefined : all.at(place);
      if (!next) return;
      event.preventDefault();
      event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')[all.indexOf(next)]?.focus();
      if (next.key !== current) pick(next.key);
    },
  };
}

/** Where the styles set the tabs in a column, up and down lead through them too. */
function keyInRow(key: string, list: Element): string {
  if (getComputedStyle(list).flexDirection !== 'column') return key;
  return { ArrowUp: 'ArrowLeft', ArrowDown: 'ArrowRight' }[key] ?? key;
}
