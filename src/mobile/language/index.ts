/** The switch between Vietnamese and English. Screens know nothing of it: they write Vietnamese, and it rewrites the page. */
import { loadScript } from '../lessons/load-script';
import { html } from '../ui/html';
import { rewritePage } from './page-texts';

type Language = 'vi' | 'en';

declare global {
  /** The host words its own dialogs to match. */
  var __quiloSetLanguage: ((language: Language) => void) | undefined;
}

const storageKey = 'quilo-language-v1';
const root = document.documentElement;
let language = storedLanguage();

function storedLanguage(): Language {
  try {
    return localStorage.getItem(storageKey) === 'en' ? 'en' : 'vi';
  } catch {
    return 'vi';
  }
}

const english = () => (language === 'en' ? globalThis.QuiloEnglish : undefined);

function control(): string {
  return html`<div class="language-setting"><span data-language-label>Ngôn ngữ</span><div class="language-switch">
    <span lang="vi">VI</span>
    <button type="button" role="switch" data-language-switch aria-label="English / Tiếng Việt" aria-checked="${String(language === 'en')}"><span></span></button>
    <span lang="en">EN</span>
  </div></div>`.toString();
}

function apply(): void {
  root.lang = language;
  rewritePage(english()?.translateIn);
  for (const button of document.querySelectorAll('[data-language-switch]'))
    button.setAttribute('aria-checked', String(language === 'en'));
}

function setLanguage(chosen: unknown): void {
  if (chosen !== 'vi' && chosen !== 'en') return;
  language = chosen;
  try {
    localStorage.setItem(storageKey, chosen);
  } catch {
    // The choice then lasts as long as the page.
  }
  apply();
  if (chosen === 'en' && !english()) {
    void fetchEnglish().then(() => {
      if (!globalThis.QuiloEnglish) setLanguage('vi');
    });
  }
  globalThis.__quiloSetLanguage?.(chosen);
}

/** Without the dictionary the page stays Vietnamese, and the switch says so. */
async function fetchEnglish(): Promise<void> {
  await loadScript('english').catch(() => {});
  if (!globalThis.QuiloEnglish) language = 'vi';
  apply();
}

document.addEventListener('click', ({ target }) => {
  if (target instanceof Element && target.closest('[data-language-switch]'))
    setLanguage(language === 'en' ? 'vi' : 'en');
});

if (language === 'en') {
  // Better a blank moment than one in the wrong language.
  root.classList.add('awaits-english');
  void fetchEnglish().finally(() => root.classList.remove('awaits-english'));
}

export default Object.freeze({
  control,
  apply,
  setLanguage,
  getLanguage: (): Language => language,
  translate: (text: string): string => english()?.translate(text) ?? text,
});
