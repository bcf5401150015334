import { fields } from '../../common/record';
import { vietnamTime } from '../../common/vietnam-time';
import type { Params } from '../../runtime/phone';
import { filterRows } from '../ui/lists/filter';
import { groupOf } from '../ui/lists/group';
import { switchHistoryTab, switchPeopleTab } from '../ui/lists/tabs';
import { discardDraft, keepDraft, mayNavigate, navigate } from './drafts';
import { openFile } from './files';
import { closeInline, openInline } from './inline-editor';
import { openAudioLesson, openMaterialFile, publishAudioSet } from './material-clicks';
import { notify, notifyFailure } from './notice';
import { render } from './paint';
import { closeAccount, closeNotifications, openAccount, openNotifications } from './panels';
import { refuseDraft, refuseWhileEditing, type Shell } from './shell';

type Answer = (shell: Shell, button: HTMLButtonElement, value: string) => unknown;

/** What a button does, by the data attribute it carries. The first that a button has decides. */
const answers: readonly (readonly [attribute: string, answer: Answer])[] = [
  ['inline-editor', (shell, button) => guarded(shell, refuseDraft, () => openInline(shell, button))],
  ['close-inline', (shell) => mayNavigate(shell, () => closeInline(shell))],
  ['account', openAccount],
  ['close-account', closeAccount],
  ['notifications', openNotifications],
  ['close-notifications', closeNotifications],
  ['history-tab', ({ app }, button) => switchHistoryTab(button, app)],
  ['people-tab', ({ app }, button) => switchPeopleTab(button, app)],
  ['relogin-shared', (shell) => guarded(shell, refuseDraft, () => shell.runtime.signOut())],
  ['refresh-shared', (shell) => guarded(shell, refuseWhileEditing, () => refreshShared(shell))],
  ['schedule-today', ({ app }, button) => resetAgenda(app, button, vietnamTime(Date.now()).date)],
  ['schedule-reset', ({ app }, button) => resetAgenda(app, button, '')],
  ['keep-draft', keepDraft],
  ['discard-draft', discardDraft],
  ['go', follow],
  ['back', (shell) => mayNavigate(shell, () => shell.runtime.back())],
  ['signout', signOut],
  ['child', ({ runtime }, _, uid) => runtime.selectChild(uid)],
  ['retry', render],
  ['cert-file', openCertificate],
  ['external-material', openLink],
  ['publish-audio-set', publishAudioSet],
  ['audio-lesson', openAudioLesson],
  ['file', openMaterialFile],
];

/** Nothing on a screen that is still loading reacts, not even to the calendar's or an editor's listeners. */
export function blockWhileLoading({ app }: Shell): void {
  app.addEventListener(
    'click',
    (event) => {
      if (!(event.target instanceof Element) || !event.target.closest('main[aria-busy=true]')) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    true,
  );
}

export function listenToClicks(shell: Shell): void {
  shell.app.addEventListener('click', async (event) => {
    const button = event.target instanceof Element ? event.target.closest('button') : null;
    const found = answers.find(([attribute]) => button?.hasAttribute(`data-${attribute}`));
    if (!button || !found) return;
    const [attribute, answer] = found;
    try {
      await answer(shell, button, button.getAttribute(`data-${attribute}`) ?? '');
    } catch (error) {
      notifyFailure(error);
    }
  });
}

/** Asks about a draft first; what then fails later is shown as well. */
function guarded(shell: Shell, check: typeof refuseDraft, action: () => Promise<unknown>): void {
  mayNavigate(shell, () => {
    check(shell.runtime);
    action().catch(notifyFailure);
  });
}

function follow(shell: Shell, button: HTMLButtonElement, screen: string): void {
  closeAccount(shell);
  closeNotifications();
  if (button.closest('nav, .desktop-links')) mayNavigate(shell, () => shell.runtime.openTab(screen));
  else navigate(shell, screen, paramsOf(button));
}

function paramsOf({ dataset }: HTMLButtonElement): Params {
  return fields(JSON.parse(dataset.params || '{}'));
}

function signOut(shell: Shell): void {
  closeAccount(shell);
  guarded(shell, refuseWhileEditing, () => shell.runtime.signOut());
}

async function refreshShared(shell: Shell): Promise<void> {
  const shared = globalThis.QuiloSharedDemo;
  const revision = shared?.revision;
  await shared?.refresh();
  // A new revision has been painted already.
  if (shared?.revision === revision) shell.rendering = render(shell);
}

function resetAgenda(app: HTMLElement, button: HTMLButtonElement, day: string): void {
  const group = groupOf(button, app);
  for (const control of group.querySelectorAll<HTMLInputElement>('.agenda-filters :is(input, select)')) {
    control.value = '';
  }
  const date = group.querySelector<HTMLInputElement>('[data-date]');
  if (date) date.value = day;
  filterRows(group, app);
}

async function openCertificate({ runtime }: Shell, _: HTMLButtonElement, id: string): Promise<void> {
  if (!openFile(await runtime.read('openCertificate', { id }))) notify('Chưa có tệp chứng nhận.');
}

async function openLink({ runtime }: Shell, _: HTMLButtonElement, id: string): Promise<void> {
  const links = globalThis.QuiloExternalLinks;
  if (!links) throw new Error('Chưa tải được chức năng mở liên kết học liệu.');
  await links.openMaterial(id, (given) => runtime.read('openMaterial', { id: given }), window);
}
