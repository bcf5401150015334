/** What the client knows of the form on the page. */
import { fields } from '../../common/record';

const navigation = () => fields(Reflect.get(globalThis, 'QuiloNavigation'));

/** New records must never be painted over an open draft or a write. */
export function isEditing(): boolean {
  const { dirty, busy } = pageState();
  return Boolean(dirty || busy);
}

function pageState() {
  const { snapshot } = navigation();
  return fields(typeof snapshot === 'function' && snapshot());
}

/** Calls back whenever a draft has ended, saved or discarded. False while there is no shell yet. */
export function whenDraftEnds(ended: () => void): boolean {
  const { subscribe } = navigation();
  if (typeof subscribe !== 'function') return false;
  let hadDraft = false;
  subscribe((snapshot: unknown) => {
    const { dirty } = fields(snapshot);
    if (hadDraft && !dirty) ended();
    hadDraft = Boolean(dirty);
  });
  return true;
}
