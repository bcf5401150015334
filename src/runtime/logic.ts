/** Some members of the state, or a function that answers them from the state as earlier patches leave it. */
export type Patch<State> =
  Readonly<Partial<State>> | null | ((state: Readonly<State>) => Readonly<Partial<State>> | null);

export type Props = Readonly<Record<string, unknown>>;

/** Draws the whole page; or, given the names that a field is bound to, what a letter typed there has changed. */
type Draw = (typedInto?: readonly string[]) => void;

/** How the runtime asks for a render that no change of the state has asked for. */
export interface Renders {
  now(): void;
  /**
   * The browser paints the letter first, which takes a slow phone a frame by itself. What is bound with its field is
   * drawn right after that, and the rest of the page when the typing pauses.
   */
  afterLetter(typedInto: readonly string[]): void;
  /** Whether a render is on its way. */
  readonly due: boolean;
}

/** What a page's `Component` extends. */
export class DCLogic<State extends object = Record<string, unknown>> {
  state: Readonly<State> = Object.create(Object.prototype);
  readonly #updates = new Updates<State>(this);

  constructor(readonly props: Props = {}) {}

  /** The patch is in `state` at once; the next render shows it, and `callback` runs then. */
  setState(patch: Patch<State>, callback?: () => void): void {
    this.#updates.add(patch, callback);
  }

  forceUpdate(callback?: () => void): void {
    const nothing: Partial<State> = {};
    this.#updates.add(nothing, callback);
  }

  componentDidMount(): void {}
  componentDidUpdate(_previousProps: Props): void {}
  componentWillUnmount(): void {}

  /**
   * All that the template can read. After a letter it is told the names that the field is bound to, and may answer only
   * what belongs with those: the other names stay as they were until the typing pauses.
   */
  renderVals(_typedInto?: readonly string[]): object {
    return {};
  }

  /** Draws the page and keeps it drawn as its state changes. For the runtime alone. */
  static mount<State extends object>(logic: DCLogic<State>, draw: Draw): Renders {
    return logic.#updates.start(draw);
  }
}

/** Renders that follow one another without a pause, each asked for by the one before. */
const longestChain = 50;
/** After this long without a letter the rest of the page follows the field. Longer than a thumb needs for the next key. */
const typingPauseMs = 500;

class Updates<State extends object> implements Renders {
  /** The state as the next render will find it. It has hundreds of members, so all patches until then go into one copy. */
  private next: State | undefined;
  private callbacks: (() => void)[] = [];
  due = false;
  private running = false;
  /** Set while the render that is due is a letter's and nothing else's. */
  private typedInto: readonly string[] | undefined;
  /** Set while only a letter's part of the page is up to date. */
  private pause: ReturnType<typeof setTimeout> | undefined;
  private draw: Draw = () => {};
  private request = (_after?: 'paint') => {};
  private hook = () => {
    this.hook = () => this.logic.componentDidUpdate(this.logic.props);
    this.logic.componentDidMount();
  };

  constructor(private readonly logic: DCLogic<State>) {}

  add(patch: Patch<State>, callback?: () => void): void {
    const { state } = this.logic;
    const change = typeof patch === 'function' ? patch(state) : patch;
    if (change && Object.keys(change).length > 0) {
      this.next = Object.assign(this.next ?? { ...state }, change);
      this.logic.state = this.next;
    }
    if (callback) this.callbacks.push(callback);
    if ((this.due && !this.typedInto) || !(change || callback)) return;
    this.due = true;
    this.typedInto = undefined;
    if (!this.running) this.request();
  }

  start(draw: Draw): Renders {
    this.draw = draw;
    // Rendering is a task of its own, so that all handlers of one event or promise have run before the page changes.
    const { port1, port2 } = new MessageChannel();
    const catchUp = () => {
      if (this.due) this.render();
    };
    port1.onmessage = ({ data: after }) => {
      if (after === 'paint' || !this.typedInto) catchUp();
    };
    this.request = (after) => port2.postMessage(after);
    // A hasty second press on a busy phone comes before that task, and must not save a second time or undo a letter.
    const beforePress = (event: Event) => {
      if (!isWriting(event) && (this.typedInto || this.pause)) this.now();
      else catchUp();
    };
    for (const press of ['pointerdown', 'keydown', 'beforeinput']) addEventListener(press, beforePress, true);
    this.render();
    // Answers that were there at once belong in the first picture, or it would show for one frame without them.
    globalThis.requestAnimationFrame?.(catchUp);
    return this;
  }

  now(): void {
    this.typedInto = undefined;
    this.render();
  }

  afterLetter(typedInto: readonly string[]): void {
    // A callback counts on the whole page.
    if (this.callbacks.length > 0) {
      this.now();
      return;
    }
    this.due = true;
    this.typedInto = typedInto;
    requestAnimationFrame(() => this.request('paint'));
  }

  private render(): void {
    if (this.running) return;
    this.running = true;
    let chain = 0;
    do {
      const { callbacks, typedInto } = this;
      this.due = false;
      this.typedInto = undefined;
      this.callbacks = [];
      this.next = undefined;
      clearTimeout(this.pause);
      this.pause = typedInto && setTimeout(() => this.now(), typingPauseMs);
      for (const step of [() => this.draw(typedInto), this.hook, ...callbacks]) attempt(step);
      chain++;
    } while (this.due && chain < longestChain);
    if (this.due) console.error(`The page has changed its state after each of ${chain} renders. Stopped.`);
    this.due = false;
    this.running = false;
  }
}

/** Any other press sets something off, which must find the whole page up to date. */
function isWriting(event: Event): boolean {
  if (event instanceof KeyboardEvent) return !/^(?:Enter|Escape|Tab|Arrow)/.test(event.key);
  return event.type === 'beforeinput';
}

/** One mistake in a screen must not take the others with it. */
function attempt(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.error(error);
  }
}
