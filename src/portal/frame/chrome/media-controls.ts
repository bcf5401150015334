/**
 * A bar of large, labelled buttons under every video and audio of the page: a web view's own controls are small and
 * hard to reach without sight. A bar closes with the file's scope: another user, child or set of open files.
 */
declare global {
  interface Window {
    __quiloMediaControls?: true;
  }
}

/** The full screen of older web views, for videos only. */
interface OldFullScreen {
  webkitEnterFullscreen?(): void;
  webkitExitFullscreen?(): void;
}

type Media = (HTMLVideoElement | HTMLAudioElement) & OldFullScreen;

/**
 * Both the constructor and `remove` go through this list, so that no listener stays behind.
 */
const events = [
  'playing',
  'pause',
  'ended',
  'waiting',
  'error',
  'loadedmetadata',
  'webkitbeginfullscreen',
  'webkitendfullscreen',
] as const;

const START = 'Bấm Phát để bắt đầu.';
const IN_FULL_SCREEN = 'Video đang toàn màn hình.';
const IN_FRAME = 'Đã trở về khung video.';

/** Whose file plays: the signed-in user, a parent's child and the set of open files. */
function fileScope(): string {
  // As a string, two scopes compare by value. Without a provider or user the result is
  // `["","",0]`, which is a scope like any other.
  const { OEAuth } = globalThis;
  const user = OEAuth?.state?.user;
  return JSON.stringify([user?.uid ?? '', user?.selectedStudentUid ?? '', OEAuth?.fileContextEpoch?.() ?? 0]);
}

class Bar {
  readonly element = document.createElement('div');
  private readonly status = document.createElement('span');
  private readonly isVideo: boolean;
  private readonly playButton: HTMLButtonElement;
  private readonly pauseButton: HTMLButtonElement;
  private readonly fullScreenButton: HTMLButtonElement | undefined;
  /**
   * Taken when the bar is built and renewed only with a new source, so a change of user alone
   * leaves the bar invalid.
   */
  private scope = fileScope();
  private source: string | null;
  /** Rises with every new source, so that the answer for an earlier one says nothing. */
  private generation = 0;

  constructor(private readonly media: Media) {
    this.isVideo = media instanceof HTMLVideoElement;
    this.source = media.getAttribute('src');
    const noun = this.isVideo ? 'video' : 'âm thanh';
    this.playButton = this.button('play', `Phát ${noun}`);
    this.pauseButton = this.button('pause', `Tạm dừng ${noun}`);
    if (this.isVideo) this.fullScreenButton = this.button('fullscreen', `Toàn màn hình ${noun}`);
    this.element.dataset.quiloMediaControls = this.isVideo ? 'video' : 'audio';
    this.element.style.cssText = 'display:flex;flex-wrap:wrap;gap:8px;margin:10px 0';
    this.status.setAttribute('role', 'status');
    this.status.setAttribute('aria-live', 'polite');
    this.status.style.flexBasis = '100%';
    this.element.append(this.status);
    this.say(START);
    // The status was appended after the buttons and takes a whole row, so it stands below them.
    media.after(this.element);
    for (const type of events) media.addEventListener(type, this);
    // Needs the buttons made above. Without an event or a media error it has no news, and the
    // opening text stays.
    this.update();
  }

  get isValid(): boolean {
    return this.media.isConnected && this.scope === fileScope();
  }

  handleEvent({ type }: Event): void {
    if (!type.startsWith('webkit')) this.update(type);
    else if (this.isValid) this.say(type === 'webkitbeginfullscreen' ? IN_FULL_SCREEN : IN_FRAME);
  }

  /** Takes what has changed in the document; false when the media or the bar has gone. */
  follow(): boolean {
    // A bar can go while its media stays, when the page draws that part anew. `scan` then drops
    // the entry and builds a new bar in the same pass.
    if (!this.media.isConnected || !this.element.isConnected) return false;
    const source = this.media.getAttribute('src');
    if (source !== this.source) {
      this.media.pause();
      this.source = source;
      // Comes before `update()`, which would close the bar again under the old scope. This is also
      // how a closed bar comes back to life.
      this.scope = fileScope();
      this.generation++;
      this.say(START);
      this.update();
    } else if (!this.isValid) this.close();
    return true;
  }

  remove(): void {
    // First the listeners: pausing speaks to them at once.
    for (const type of events) this.media.removeEventListener(type, this);
    this.media.pause();
    this.element.remove();
    // A play request that is refused after this finds another generation and stays silent.
    this.generation++;
  }

  /** The file belongs to a scope that is no longer open. */
  close(): void {
    // Each step has its own `attempt`, so a refused pause still lets the full screen end and the
    // buttons go dead. Closing may happen repeatedly for one bar and changes nothing the second
    // time.
    attempt(() => this.media.paused || this.media.pause());
    if (document.fullscreenElement === this.media) attempt(() => document.exitFullscreen());
    else if (this.isVideo) attempt(() => this.media.webkitExitFullscreen?.());
    for (const button of this.element.querySelectorAll('button')) button.disabled = true;
    this.say('Phiên hoặc phạm vi tệp đã thay đổi. Mở lại học liệu.');
  }

  /**
   * Checks the scope at the click itself, since it may have changed without a change in the
   * document or word from the provider.
   */
  press(action: string | undefined): void {
    if (!this.isValid) this.close();
    else if (action === 'pause') attempt(() => this.media.pause());
    else if (action === 'play') this.play();
    else if (action === 'fullscreen') this.showFullScreen();
  }

  showsFullScreen(): void {
    if (this.isVideo && this.isValid)
      this.say(document.fullscreenElement === this.media ? IN_FULL_SCREEN : IN_FRAME);
  }

  private play(): void {
    this.say('Đang yêu cầu phát…');
    this.ask(
      () => this.media.play(),
      'Không bắt đầu phát được. Thử bấm Phát lại hoặc tải về.',
      'Không bắt đầu phát được. Thử tải về hoặc mở lại.',
    );
  }

  private showFullScreen(): void {
    const { media } = this;
    const refused = 'Không mở toàn màn hình được. Vẫn có thể xem trong khung.';
    if (media.requestFullscreen) this.ask(() => media.requestFullscreen(), refused, refused);
    else if (media.webkitEnterFullscreen) this.ask(() => media.webkitEnterFullscreen?.(), refused, refused);
    else this.say('Thiết bị chưa hỗ trợ toàn màn hình cho tệp này.');
  }

  /**
   * `refused` answers a rejected promise, `failed` an error thrown at once. Older calls return
   * nothing, hence the `?.` before `catch`; their refusal shows only if they throw.
   */
  private ask(request: () => Promise<void> | void, refused: string, failed: string): void {
    const { generation } = this;
    const isCurrent = () => generation === this.generation && this.isValid;
    try {
      request()?.catch(() => {
        if (!isCurrent()) return;
        // Sets the buttons first, because `update` may write news of its own and the refusal has
        // to be the last word.
        this.update();
        this.say(refused);
      });
    } catch {
      this.say(failed);
    }
  }

  private update(event = ''): void {
    if (!this.isValid) {
      this.close();
      return;
    }
    const playing = !this.media.paused && !this.media.ended;
    // Read before the buttons are disabled, as a browser may take the focus away from a disabled
    // one.
    const pressed = document.activeElement;
    this.playButton.disabled = playing;
    this.pauseButton.disabled = !playing;
    if (this.fullScreenButton) this.fullScreenButton.disabled = false;
    // The button just pressed goes out of reach; the keyboard goes on with the other one.
    if (pressed === this.playButton && playing) this.pauseButton.focus();
    if (pressed === this.pauseButton && !playing) this.playButton.focus();
    this.say(this.news(event));
  }

  /**
   * An error outranks the event: a pause after a failed load still reports the failure.
   * `undefined`, as for `loadedmetadata`, leaves the present text standing.
   */
  private news(event: string): string | undefined {
    if (event === 'error' || this.media.error)
      return 'Không phát được tệp này. Thử tải về hoặc mở lại học liệu.';
    if (event === 'playing') return this.isVideo ? 'Video đang phát.' : 'Âm thanh đang phát.';
    if (event === 'pause') return 'Đã tạm dừng.';
    if (event === 'ended') return 'Đã phát hết.';
    return event === 'waiting' ? 'Đang chuẩn bị nội dung phát…' : undefined;
  }

  /** Screen readers repeat a text that is written again. */
  private say(text: string | undefined): void {
    // The comparison also ends a loop: writing text changes the document, which calls for another
    // scan. A closed bar says its text at every scan, so without this each scan would bring on the
    // next.
    if (text && this.status.textContent !== text) this.status.textContent = text;
  }

  private button(action: string, label: string): HTMLButtonElement {
    const button = document.createElement('button');
    button.type = 'button';
    button.className = 'lms-btn-line';
    button.dataset.quiloMediaAction = action;
    button.style.cssText = 'min-height:44px;white-space:normal';
    button.textContent = label;
    this.element.append(button);
    return button;
  }
}

/**
 * Catches a thrown error as well as a later rejection, which would otherwise surface as unhandled.
 */
function attempt(step: () => unknown): void {
  try {
    const answer = step();
    if (answer instanceof Promise) answer.catch(() => {});
  } catch {
    // Some web views refuse a pause or a full screen that others allow; the bar says what matters.
  }
}

const bars = new Map<Element, Bar>();
let provider: typeof OEAuth;
let unsubscribe: (() => void) | undefined;
let scanning = 0;

/**
 * Runs at every scan, because the provider may arrive after the first one or be replaced by
 * another object. The same object is not subscribed to twice.
 */
function followProvider(): void {
  const { OEAuth } = globalThis;
  if (!OEAuth?.subscribe || OEAuth === provider) return;
  unsubscribe?.();
  provider = OEAuth;
  unsubscribe = OEAuth.subscribe(() => {
    for (const bar of bars.values()) if (!bar.isValid) bar.close();
  });
}

function scan(): void {
  // Cleared first, so that changes from here on can ask for a new frame. The bars added below
  // cause one such extra scan, which finds nothing to add.
  scanning = 0;
  followProvider();
  for (const [media, bar] of bars) {
    if (bar.follow()) continue;
    bar.remove();
    bars.delete(media);
  }
  for (const media of document.querySelectorAll<Media>('video, audio'))
    if (!bars.has(media)) bars.set(media, new Bar(media));
}

/**
 * However many changes come before the next frame, they share one scan.
 */
const observer = new MutationObserver(() => {
  if (!scanning) scanning = requestAnimationFrame(scan);
});

function start(): void {
  observer.observe(document, { childList: true, subtree: true, attributeFilter: ['src'] });
  scan();
}

/**
 * Leaves everything as before `start`, which runs again when the page is shown from the browser's
 * cache.
 */
function stop(): void {
  observer.disconnect();
  cancelAnimationFrame(scanning);
  // A cancelled frame never clears this itself, and the observer would wait for it for good.
  scanning = 0;
  unsubscribe?.();
  unsubscribe = undefined;
  provider = undefined;
  for (const bar of bars.values()) bar.remove();
  bars.clear();
}

/**
 * Listens in the capture phase and stops the event, so the page's own click handlers further in
 * don't see it. A button with the attribute but outside every bar is left alone.
 */
function press(event: MouseEvent): void {
  const button = event.target instanceof Element && event.target.closest('[data-quilo-media-action]');
  const bar = button && [...bars.values()].find(({ element }) => element.contains(button));
  if (!bar) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  bar.press(button.getAttribute('data-quilo-media-action') ?? undefined);
}

if (!window.__quiloMediaControls) {
  window.__quiloMediaControls = true;
  document.addEventListener('click', press, true);
  document.addEventListener('fullscreenchange', () => {
    for (const bar of bars.values()) bar.showsFullScreen();
  });
  addEventListener('pagehide', stop);
  addEventListener('pageshow', start);
  // `pageshow` may follow on the first load and start a second time. That is harmless: observing
  // the same node again replaces the options, and `scan` adds only missing bars.
  start();
}

export {};
