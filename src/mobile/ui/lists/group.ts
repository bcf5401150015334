/** A list group is a searchable list with its filter controls, rows, pager and empty line. */
const group = '[data-filter-group]';

/** The event by which the pager, a script of its own, tells the shell that other rows of a group show now. */
export const rowsShown = 'quilo-rows-shown';

/** The app itself stands in for the group of a control that has none around it. */
export function groupOf(control: Element, app: HTMLElement): HTMLElement {
  return control.closest<HTMLElement>(group) ?? app;
}

export function groupsIn(root: HTMLElement): readonly HTMLElement[] {
  const inside = [...root.querySelectorAll<HTMLElement>(group)];
  return root.matches(group) ? [root, ...inside] : inside;
}

/** The group's own elements: those of a list within it belong to that list. */
export function ownElements(owner: HTMLElement, selector: string): readonly HTMLElement[] {
  const found = [...owner.querySelectorAll<HTMLElement>(selector)];
  return owner.matches(group) ? found.filter((element) => element.closest(group) === owner) : found;
}

export function rowsOf(owner: HTMLElement): readonly HTMLElement[] {
  return ownElements(owner, '[data-search]');
}
