import type { PhoneRuntime } from '../../runtime/phone';

export interface SignInForm {
  /** What the ids of the form, its button and its error line begin with. */
  readonly id: string;
  reasonOf(error: unknown): string;
}

/** In the capture phase: before any editor takes the form for one of its own. */
export function answerSignIn(app: HTMLElement, runtime: PhoneRuntime, kind: SignInForm): void {
  const answer = (event: Event) => {
    const form = event.target;
    if (!(form instanceof HTMLFormElement) || form.id !== `${kind.id}-form`) return;
    event.preventDefault();
    void signIn(runtime, form, kind);
  };
  app.addEventListener('submit', answer, true);
}

async function signIn(
  runtime: PhoneRuntime,
  form: HTMLFormElement,
  { id, reasonOf }: SignInForm,
): Promise<void> {
  const submit = form.querySelector<HTMLButtonElement>(`#${id}-submit`);
  const line = form.querySelector(`#${id}-error`);
  if (!submit || !line || submit.disabled) return;
  const given = new FormData(form);
  submit.disabled = true;
  submit.textContent = 'Đang đăng nhập…';
  line.textContent = '';
  try {
    await runtime.signIn(String(given.get('email')).trim(), String(given.get('password')));
  } catch (error) {
    line.textContent = reasonOf(error);
  }
  if (!form.isConnected) return;
  submit.disabled = false;
  submit.textContent = 'Đăng nhập';
}
