declare global {
  /** The file names of the page's scripts that failed to load. The sign-in screen shows them. */
  var __quiloLoadFailures: string[] | undefined;
}

/** In the capture phase: a script's error doesn't bubble. */
export function recordLoadFailures(): void {
  const failures: string[] = [];
  globalThis.__quiloLoadFailures = failures;
  const record = ({ target }: Event) => {
    if (!(target instanceof HTMLScriptElement)) return;
    const name = new URL(target.src, location.href).pathname.split('/').at(-1);
    if (name && !failures.includes(name)) failures.push(name);
  };
  document.addEventListener('error', record, true);
}

export async function fetchJson(path: string): Promise<unknown> {
  const response = await fetch(path, { cache: 'no-store', credentials: 'same-origin' });
  if (!response.ok) throw new Error(`Không đọc được ${path} (HTTP ${response.status}).`);
  return response.json();
}

export function loadScript(src: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = src;
    script.async = false;
    script.onload = () => resolve();
    script.onerror = () => reject(new Error(`Không tải được ${src}`));
    document.body.append(script);
  });
}
