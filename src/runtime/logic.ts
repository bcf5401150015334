/** Some members of the state, or a function that answers them from the state as earlier patches leave it. */
export type Patch<State> =
  Readonly<Partial<State>> | null | ((state: Readonly<State>) => Readonly<Partial<State>> | null);

export type Props = Readonly<Record<string, unknown>>;

/** What a page's `Component` extends. */
export class DCLogic<State extends object = Record<string, unknown>> {
  state: Readonly<State> = Object.create(Object.prototype);
  readonly #updates = new Updates<State>(this);

  constructor(readonly props: Props = {}) {}

  /** The patch shows in `state` only after the next render; `callback` runs then. */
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

  /** All that the template can read. */
  renderVals(): object {
    return {};
  }

  /** Draws the page and keeps it drawn as its state changes. Returns a function that draws it at once. For the runtime alone. */
  static mount<State extends object>(logic: DCLogic<State>, draw: () => void): () => void {
    return logic.#updates.start(draw);
  }
}

/** Renders that follow one another without a pause, each asked for by the one before. */
const longestChain = 50;

class Updates<State extends object> {
  /** The state of the next render. It has hundreds of members, so all patches until then go into one copy. */
  private next: State | undefined;
  private callbacks: (() => void)[] = [];
  private due = false;
  private running = false;
  private request = () => {};
  private hook = () => {
    this.hook = () => this.logic.componentDidUpdate(this.logic.props);
    this.logic.componentDidMount();
  };

  constructor(private readonly logic: DCLogic<State>) {}

  add(patch: Patch<State>, callback?: () => void): void {
    const state = this.next ?? this.logic.state;
    const change = typeof patch === 'function' ? patch(state) : patch;
    if (change && Object.keys(change).length > 0)
      this.next = Object.assign(this.next ?? { ...state }, change);
    if (callback) this.callbacks.push(callback);
    if (this.due || !(change || callback)) return;
    this.due = true;
    if (!this.running) this.request();
  }

  start(draw: () => void): () => void {
    const render = () => this.render(draw);
    // Rendering is a task of its own, so that all handlers of one event or promise have run before the page changes.
    const { port1, port2 } = new MessageChannel();
    const catchUp = () => {
      if (this.due) render();
    };
    port1.onmessage = catchUp;
    // A hasty second press on a busy phone comes before that task, and must not save a second time.
    for (const press of ['pointerdown', 'keydown']) addEventListener(press, catchUp, true);
    this.request = () => port2.postMessage(null);
    render();
    // Answers that were there at once belong in the first picture, or it would show for one frame without them.
    globalThis.requestAnimationFrame?.(catchUp);
    return render;
  }

  private render(draw: () => void): void {
    if (this.running) return;
    this.running = true;
    let chain = 0;
    do {
      const { callbacks } = this;
      this.due = false;
      this.callbacks = [];
      this.logic.state = this.next ?? this.logic.state;
      this.next = undefined;
      for (const step of [draw, this.hook, ...callbacks]) attempt(step);
      chain++;
    } while (this.due && chain < longestChain);
    if (this.due) console.error(`The page has changed its state after each of ${chain} renders. Stopped.`);
    this.due = false;
    this.running = false;
  }
}

/** One mistake in a screen must not take the others with it. */
function attempt(step: () => void): void {
  try {
    step();
  } catch (error) {
    console.error(error);
  }
}
