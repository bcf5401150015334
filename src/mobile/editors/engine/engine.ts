/** The life of every editor form: the first edit makes a draft, and one save at a time ends it or says why not. */
import type { PhoneRuntime, Route } from '../../../runtime/phone';
import type { Editors, ShellServices } from '../../companions';
import { messageOf } from '../../ui/notice';
import type { Saved } from '../editor';
import { draftsOf, editorForms, isInline } from './drafts';
import { afterReset, listenToFilePickers } from './file-labels';
import { FormSaver, type PaintedForm } from './form-saver';
import { clearError, showError, showIdle, showSaving } from './form-state';
import { type SaveForm, screenForm } from './screen-form';

const personSearch = '[data-enrollment-search]';

export function startEngine(
  app: HTMLElement,
  runtime: PhoneRuntime,
  shell: ShellServices,
  render: Editors['render'],
  saveForm: SaveForm,
): void {
  /** What each form on the screen remembers of its earlier presses. */
  const savers = new WeakMap<HTMLFormElement, Pick<FormSaver<PaintedForm>, 'press'>>();
  const drafts = draftsOf(app, runtime, shell.notify);
  let isSaving = false;

  function onEdit({ target }: Event): void {
    if (isSaving || !(target instanceof Element) || target.matches(personSearch)) return;
    const form = target.closest<HTMLFormElement>(editorForms);
    if (!form) return;
    target.ariaInvalid = null;
    drafts.edited(form);
  }

  async function save(form: HTMLFormElement): Promise<void> {
    isSaving = true;
    const hadFocus = form.contains(document.activeElement);
    const saver =
      savers.get(form) ?? new FormSaver(runtime, screenForm(app, form, runtime, render, saveForm));
    savers.set(form, saver);
    showSaving(form);
    try {
      drafts.hold(form);
      await finish(form, await runtime.hold(() => saver.press()));
    } catch (error) {
      shell.notify(form.isConnected ? '' : messageOf(error));
      drafts.refused(form);
      showError(form, error);
    } finally {
      isSaving = false;
      showIdle(form, hadFocus);
    }
  }

  async function finish(form: HTMLFormElement, saved: Saved): Promise<void> {
    const { message, route } = typeof saved === 'string' ? { message: saved, route: null } : saved;
    shell.notify(message);
    // The user has left meanwhile, or was signed out: the screen that shows now is not this save's to change.
    if (!form.isConnected) return;
    const next = isInline(form) || isHere(route) ? null : route;
    drafts.saved();
    if (next) runtime.go(next.screen, next.params, true);
    else await shell.refresh();
  }

  /** Going to where one is paints nothing, and the form would keep its used context. */
  function isHere(route: Route | null): boolean {
    return JSON.stringify(route) === JSON.stringify(runtime.snapshot().route);
  }

  app.addEventListener('input', onEdit);
  app.addEventListener('change', onEdit);
  app.addEventListener('submit', (event) => {
    const form = event.target;
    if (!(form instanceof HTMLFormElement) || !form.matches(editorForms)) return;
    event.preventDefault();
    if (!isSaving) void save(form);
  });
  app.addEventListener('keydown', (event) => {
    // The keyboard's search key would send the form.
    const isSearching = event.target instanceof Element && event.target.matches(personSearch);
    if (isSearching && event.key === 'Enter') event.preventDefault();
  });
  afterReset(app, clearError);
  listenToFilePickers(app);
}
