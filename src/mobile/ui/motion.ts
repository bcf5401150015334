/** Moves new screens into place and answers a press with a ripple. The Android host has motion of its own. */
const ease = 'cubic-bezier(.22, .8, .3, 1)';
const pressable = '.btn, .iconbtn, .shortcut, .teacher-action, nav button';
const blocks = ['.card', '.grid', '.shortcuts', 'form', '.login-intro'].join();

const app = document.getElementById('app');
if (app && typeof app.animate === 'function') start(app);

/**
 * Listens on the root, which outlives the screens painted into it. `running` holds the animations
 * of the latest screen, so that `stop` can cancel them before the next begins.
 */
function start(root: HTMLElement): void {
  const calm = window.matchMedia('(prefers-reduced-motion: reduce)');
  // Asked anew each time, since the preference for reduced motion can change while the page is
  // open.
  const still = () => calm.matches || 'QuiloAndroidHost' in globalThis;
  let running: Animation[] = [];
  let lastScreen = '';

  const stop = () => {
    for (const animation of running) animation.cancel();
    running = [];
  };
  calm.addEventListener('change', () => {
    if (!calm.matches) return;
    stop();
    for (const ripple of root.querySelectorAll('.quilo-ripple')) ripple.remove();
  });

  const enter = () => {
    const main = root.querySelector<HTMLElement>('main[data-screen]');
    // A busy screen returns before it is remembered, so it can still move in when it is painted
    // again without the mark.
    if (!main || main.ariaBusy === 'true') return;
    // The text of `.role` is part of the key, so the same screen under another role counts as new.
    const screen = `${main.dataset.screen}|${root.querySelector('.role')?.textContent ?? 'login'}`;
    // Repaints of the same screen stay still.
    if (screen === lastScreen) return;
    lastScreen = screen;
    stop();
    if (!still() && main.dataset.screen !== 'login') running = animateScreen(root, main);
  };
  // Only the root's direct children are watched; changes deeper in a screen do not run `enter`.
  new MutationObserver(enter).observe(root, { childList: true });
  // The observer reports later changes only, so a screen that is already there is handled here.
  enter();

  root.addEventListener(
    'pointerdown',
    (event) => {
      // Of a mouse only the main button counts; touch and pen pass.
      if (still() || (event.pointerType === 'mouse' && event.button !== 0)) return;
      const button = event.target instanceof Element ? event.target.closest('button') : null;
      if (button?.matches(pressable) && !button.disabled) ripple(button, event);
    },
    { passive: true },
  );
}

function animateScreen(root: HTMLElement, main: HTMLElement): Animation[] {
  const rise = (element: Element, opacity: number, distance: number, timing: KeyframeAnimationOptions) =>
    element.animate(
      [
        { opacity, transform: `translateY(${distance}px)` },
        { opacity: 1, transform: 'none' },
      ],
      { easing: ease, ...timing },
    );
  // At most four blocks move, starting 0, 25, 50 and 75 ms in. The `backwards` fill holds each in
  // its first frame until its turn; without it a block would show in place and then jump.
  const first = [...main.children].filter((child) => child.matches(blocks)).slice(0, 4);
  const icon = root.querySelector('nav .active .icon');
  return [
    rise(main, 0.45, 8, { duration: 220 }),
    ...first.map((block, index) =>
      rise(block, 0.6, 9, { duration: 260, delay: index * 25, fill: 'backwards' }),
    ),
    ...(icon
      ? [
          icon.animate(
            [
              { transform: 'scale(.88)' },
              { transform: 'scale(1.08)', offset: 0.65 },
              { transform: 'scale(1)' },
            ],
            { duration: 240, easing: ease },
          ),
        ]
      : []),
  ];
}

function ripple(button: HTMLElement, { clientX, clientY }: PointerEvent): void {
  // The rectangle and the pointer are both measured from the viewport, so their difference is the
  // place within the button. For a 100×40 button pressed 30 from the left and 10 from the top, the
  // size is 200, left is -70 and top is -90, which centres the circle on the pointer.
  const { left, top, width, height } = button.getBoundingClientRect();
  const size = 2 * Math.max(width, height);
  const drop = document.createElement('span');
  drop.className = 'quilo-ripple';
  drop.ariaHidden = 'true';
  drop.style.cssText = `width:${size}px;height:${size}px;left:${clientX - left - size / 2}px;top:${clientY - top - size / 2}px`;
  button.append(drop);
  const animation = drop.animate(
    [
      { opacity: 0.16, transform: 'scale(0)' },
      { opacity: 0, transform: 'scale(1)' },
    ],
    { duration: 360, easing: 'ease-out' },
  );
  animation.onfinish = () => drop.remove();
  // A cancelled animation never finishes, so the circle is removed here too.
  animation.oncancel = () => drop.remove();
}
