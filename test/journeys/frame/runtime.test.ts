/*
 * Checks the site's page runtime on small pages made for one test each: how templates are drawn,
 * what a render must leave alone, and in which order state, renders and callbacks come. open wraps
 * the parts of a Probe into a page, serves it beside the site's own scripts and returns once it is
 * drawn. From then on tests drive it through `window.view`, often waiting for the callback of
 * setState, which tells them that the change has been handled. Most end by comparing the errors
 * noted on the way, so a silent failure in the page shows as well.
 */
import { expect, test } from 'vitest';
import { newPage, type Visit } from '../../support/browser';

interface Probe {
  /**
   * Travels inside a script element, so the browser does not read it as markup before the runtime
   * does.
   */
  readonly template?: string;
  /** Members of the class `Component`. */
  readonly logic?: string;
  /**
   * Its scripts run before the first render, so globals that `logic` uses while drawing, such as
   * `log`, belong here.
   */
  readonly helmet?: string;
  /** The whole body, in place of the page made of the parts above. */
  readonly body?: string;
}

/** Opens a page made for one test, which stands on the site's own runtime. `page` is its view model. */
async function open({ template = '', logic = '', helmet = '', body }: Probe): Promise<Visit> {
  const visit = await newPage();
  // `logic` comes after the built-in componentDidMount, and in a class the later member of a name
  // wins. A probe that defines its own would therefore lose `window.view`.
  const source = `class Component extends DCLogic { componentDidMount() { window.view = this; } ${logic} }`;
  const parts = `<x-dc><helmet data-dc-atomics>${helmet}</helmet>
    <script type="text/x-dc-template">${template}</script></x-dc>
    <script type="text/x-dc" data-dc-script data-props='{"$preview":{"width":1440}}'>${source}</script>`;
  // The address lies under `/lms/`, so that `./support.js` and the other relative scripts come
  // from the site itself.
  await visit.page.route('**/lms/probe', (route) =>
    route.fulfill({
      contentType: 'text/html; charset=utf-8',
      body: `<!doctype html><html><head><script src="./support.js"></script></head><body>${body ?? parts}</body></html>`,
    }),
  );
  await visit.page.goto('/lms/probe');
  // A page with its own body may never get a `.sc-host`, so there the body has to do. Being
  // attached is enough, because an empty template has no size and would never count as visible.
  await visit.page.locator(body === undefined ? '.sc-host' : 'body').waitFor({ state: 'attached' });
  return visit;
}

test('a template draws the view model', async () => {
  const { page, errors } = await open({
    template: `
      <div class="card {{ tone }}" style="width:{{ width }}%;--x:1" data-open="{{ no }}" aria-busy="{{ yes }}"
        hidden="{{ no }}" title="{{ missing }}" draggable="false">
        {{ user.name }} &amp; {{ missing }}co <b>fixed</b>
      </div>
      <select><option value="{{ missing }}">all</option><sc-for list="{{ rows }}" as="row"><option value="{{ row.id }}">{{ row.name }}</option></sc-for></select>
      <table><tbody><sc-for list="{{ rows }}" as="row"><sc-if value="{{ row.on }}"><tr><td>{{ row.name }}{{ tone }}</td></tr></sc-if></sc-for></tbody></table>
      <sc-if value="{{ no }}"><p>never</p></sc-if>
      <a href="{{ link }}">1</a><a href="java{{ script }}">2</a><img src="{{ spaced }}" alt=""><svg viewBox="0 0 1 1"><path d="{{ d }}"/></svg>`,
    logic: `renderVals() { return {
      tone: 'warm', width: 40, no: false, yes: true, user: { name: '<i>An</i>' }, d: 'M0 0',
      rows: [{ id: 'a', name: 'A', on: true }, { id: 'b', name: 'B', on: false }],
      link: 'https://quilo.vn/', script: 'script:alert(1)', spaced: ' \\u0001java\\nscript\\t:alert(1)',
    }; }`,
  });
  // Runs of white space are reduced first, so the layout of the template does not matter to the
  // comparison.
  const html = await page.locator('.sc-host').innerHTML();
  // False removes `hidden` but is written out for `data-open`, and a missing value drops `title`
  // yet leaves an empty option value. The name with tags in it comes out as text. Link 2 and the
  // image lose their addresses, because the joined or cleaned value would be a script: `java` with
  // `script:alert(1)`, and the one broken up by control characters. Conditions and loops leave no
  // elements of their own behind.
  expect(html.replace(/\s+/g, ' ').replace(/> </g, '><')).toBe(
    '<div draggable="false" class="card warm" style="width:40%;--x:1" data-open="false" aria-busy="true">' +
      ' &lt;i&gt;An&lt;/i&gt; &amp; co <b>fixed</b></div>' +
      '<select><option value="">all</option><option value="a">A</option><option value="b">B</option></select>' +
      '<table><tbody><tr><td>Awarm</td></tr></tbody></table>' +
      '<a href="https://quilo.vn/">1</a><a>2</a><img alt=""><svg viewBox="0 0 1 1"><path d="M0 0"></path></svg>',
  );
  expect(errors).toEqual([]);
});

test('a render leaves alone what people and other modules have done to the page', async () => {
  const { page, errors } = await open({
    template: `
      <div id="box" class="{{ tone }}" style="width:{{ width }}px;color:{{ colour }};padding:4px;padding-left:9px">x</div>
      <ul><sc-for list="{{ rows }}" as="row"><li><input aria-label="{{ row.id }}"></li></sc-for></ul>
      <section><sc-if value="{{ first }}"><input aria-label="one"></sc-if><sc-if value="{{ second }}"><input aria-label="two"></sc-if><footer></footer></section>`,
    logic: `state = { tone: 'a b', width: 10, colour: 'red', rows: [{ id: 'an' }, { id: 'binh' }], first: true };
      renderVals() { return this.state; }`,
  });
  // Typed text lives in the field's property, not in the markup, so a row that is drawn anew would
  // lose it.
  await page.getByLabel('binh').fill('typed for Binh');
  await page.getByLabel('one').fill('typed in one');
  // Stands for other modules: a style of their own, one that the template also sets, a data
  // attribute, a class and a child.
  await page.evaluate(`
    box.style.opacity = '0.5'; box.style.width = '77px'; box.dataset.shown = '1'; box.classList.add('seen');
    box.append(document.createElement('hr'));`);
  // Resolves through the callback of setState, so the page is compared only after the render.
  await page.evaluate(`new Promise((done) => view.setState(
    { tone: 'b c', colour: 'blue', rows: [{ id: 'chi' }, { id: 'binh' }], first: false, second: true }, done))`);
  // Of the classes, `a` goes, `c` comes and the foreign `seen` stays. The bound width is still 10,
  // so the 77px set from outside remains, while the colour did change and is written. Row `binh`
  // keeps its element and text; `chi` must not inherit the field of `an`, nor `two` that of `one`.
  expect({
    box: await page.locator('#box').evaluate((box) => box.outerHTML),
    rows: await page
      .locator('li input')
      .evaluateAll((all) => all.map((one) => [one.ariaLabel, Reflect.get(one, 'value')])),
    two: await page.getByLabel('two').inputValue(),
  }).toEqual({
    box:
      '<div id="box" class="seen b c" style="width: 77px; padding: 4px 4px 4px 9px; opacity: 0.5; color: blue;" ' +
      'data-shown="1">x<hr></div>',
    rows: [
      ['chi', ''],
      ['binh', 'typed for Binh'],
    ],
    two: '',
  });
  expect(errors).toEqual([]);

  // The footer is taken out of its place, next to which the condition has to put its field again.
  // The render must end with a footer inside the host and still reach the box.
  await page.evaluate(`document.body.append(document.querySelector('footer'));
    new Promise((done) => view.setState({ first: true, second: false, colour: 'green' }, done))`);
  await page.locator('.sc-host footer').waitFor({ state: 'attached' });
  expect(await page.locator('#box').evaluate((box) => box.style.color)).toBe('green');
});

test('a row that looks as before acts on what it stands for now, also beside another of its key', async () => {
  const { page, errors } = await open({
    template: `<sc-for list="{{ rows }}" as="row"><p><b>row</b><button onClick="{{ row.pick }}">pick</button></p></sc-for>
      <output>{{ picked }}</output>`,
    logic: `state = { turn: 0, picked: '' };
      renderVals() {
        const { turn, picked } = this.state;
        const row = (name) => ({ id: 'same', pick: () => this.setState({ turn: turn + 1, picked: picked + name + turn }) });
        return { rows: [row('a'), row('b')], picked };
      }`,
  });
  // Both rows have the same id and look alike, so only their handlers differ. Each press adds its
  // row's name and the turn its handler was made in. One kept from an earlier render would add an
  // old turn and bring back an old text, and one from the other row the wrong letter.
  for (const place of [0, 1, 0, 1]) await page.getByRole('button').nth(place).click();
  await expect.poll(() => page.locator('output').textContent()).toBe('a0b1a2b3');
  expect(errors).toEqual([]);
});

test('fields show what the page holds without disturbing who types', async () => {
  const { page, errors } = await open({
    template: `
      <select aria-label="class" value="{{ chosen }}" onChange="{{ choose }}">
        <sc-for list="{{ classes }}" as="c"><option value="{{ c }}">{{ c }}</option></sc-for></select>
      <input aria-label="digits" value="{{ digits }}" onInput="{{ setDigits }}">
      <input aria-label="name" value="{{ name }}" onInput="{{ setName }}">
      <input aria-label="price" type="number" value="{{ price }}" onInput="{{ setPrice }}">
      <input aria-label="agree" type="checkbox" checked="{{ missing }}" onChange="{{ refuse }}">
      <input aria-label="note" value="{{ missing }}">
      <select aria-label="room" value="{{ chosen }}">
        <sc-for list="{{ classes }}" as="c"><option>{{ c }}</option></sc-for></select>`,
    logic: `state = { chosen: 'K2', classes: [], digits: '', name: '', price: 0 };
      renderVals() { return { ...this.state,
        choose: (e) => this.setState({ chosen: e.target.value }),
        setDigits: (e) => { if (/^\\d*$/.test(e.target.value)) this.setState({ digits: e.target.value }); },
        setName: (e) => this.setState({ name: e.target.value.toUpperCase() }),
        setPrice: (e) => this.setState({ price: e.target.value && Number(e.target.value) }),
        refuse: () => {},
      }; }`,
  });
  const value = (label: string) => page.getByLabel(label).inputValue();
  // `K2` was chosen while there were no options yet. When the classes arrive, both lists must show
  // it, also the one whose options have no value attribute.
  await page.evaluate(`new Promise((done) => view.setState({ classes: ['K1', 'K2', 'K3'] }, done))`);
  expect([await value('class'), await value('room')]).toEqual(['K2', 'K2']);

  // After `1a` the handler changes nothing, so the field has to be put back to `1` without a
  // change of state. The 2 then makes `12`.
  await page.getByLabel('digits').pressSequentially('1a2');
  // Empty text is kept as such by the handler, not turned into 0, so the field can stay empty.
  await page.getByLabel('price').fill('');
  // On the way `5.0` is stored as the number 5. Writing that back into the field would drop the
  // zero just typed.
  await page.getByLabel('price').pressSequentially('5.05');
  await page.getByLabel('note').fill('kept');
  // This list has no handler, so the state still says `K2`. As the bound value has not changed,
  // later renders must not undo the choice.
  await page.getByLabel('room').selectOption('K3');
  await page.getByLabel('agree').click();
  expect(await Promise.all(['digits', 'price', 'note', 'room'].map(value))).toEqual([
    '12',
    '5.05',
    'kept',
    'K3',
  ]);
  // The click ticked the box, but the handler accepted nothing, so the box has to return to what
  // the page holds.
  expect(await page.getByLabel('agree').isChecked()).toBe(false);

  // Ordinary key presses do not compose, so the protocol of the browser is used to play an input
  // method, as used for Vietnamese.
  const keyboard = await page.context().newCDPSession(page);
  await page.getByLabel('name').focus();
  await keyboard.send('Input.imeSetComposition', { text: 'tiê', selectionStart: 3, selectionEnd: 3 });
  // A render in the middle of a composition must not touch the field, although the handler turns
  // names into capitals. The capitals come only once the text is inserted for good.
  await page.evaluate(`new Promise((done) => view.setState({}, done))`);
  expect(await value('name')).toBe('tiê');
  await keyboard.send('Input.insertText', { text: 'tiếng' });
  await expect.poll(() => value('name')).toBe('TIẾNG');
  expect(errors).toEqual([]);
});

/** `list` and `title` both show the text, but a letter is answered with `list` alone. `seen` is what each render has left. */
const search: Probe = {
  template: `
    <header><b>{{ title }}</b><button onClick="{{ send }}">send</button></header>
    <sc-for list="{{ list.boxes }}" as="box"><input aria-label="find" value="{{ box.q }}" onInput="{{ box.type }}"></sc-for>
    <sc-if value="{{ list.q }}"><sc-if value="{{ mark }}"><i>{{ mark }}</i></sc-if></sc-if>
    <p><u>{{ list.q }}</u><sc-if value="{{ title }}">({{ title }})</sc-if></p>`,
  logic: `state = { q: '', mark: '*' };
    renderVals(typedInto) {
      const { q, mark } = this.state;
      const type = ({ target }) => this.setState({ q: target.value.replace(/\\d/g, '') }, window.after);
      const list = { q, boxes: [{ q, type }] };
      return String(typedInto) === 'list' ? { list } : { list, mark, title: q, send: () => seen.push('sent ' + q) };
    }
    componentDidUpdate() { seen.push(shown()); }`,
  helmet: `<script>window.seen = [];
    window.shown = () => [...document.querySelectorAll('b, i, p')].map((one) => one.textContent).join('|');
    window.write = (letter) => { document.querySelector('input').focus();
      dispatchEvent(new InputEvent('beforeinput')); document.execCommand('insertText', false, letter); };
    window.press = (type, key) => dispatchEvent(key ? new KeyboardEvent(type, { key }) : new Event(type));
  </script>`,
};

// Each entry reads title, mark and paragraph. `|*|a` is a render of `list` alone: the title is
// still empty and the paragraph has the letter. `a|*|a(a)` is the whole page, title included. A
// letter thus normally gives the first and, after a pause, the second. Another change, a waiting
// callback, Enter or a pointer makes the page catch up at once or skips the partial render.
test.each([
  [
    'is painted first, then its part of the page, and the rest when the typing pauses',
    `write('a'); requestAnimationFrame(() => seen.push('frame'))`,
    ['frame', '|*|a', 'a|*|a(a)'],
  ],
  ['is in the state before it is drawn', `write('a'); seen.push(view.state.q)`, ['a', '|*|a', 'a|*|a(a)']],
  [
    'is drawn before the next one comes',
    `write('a'); write('b'); write('c')`,
    ['|*|a', '|*|ab', '|*|abc', 'abc|*|abc(abc)'],
  ],
  [
    'goes again when the page refuses it',
    `write('a'); write('1'); write('b')`,
    ['|*|a', '|*|a', '|*|ab', 'ab|*|ab(ab)'],
  ],
  ['is no reason to keep back another change', `write('a'); view.setState({ mark: '!' })`, ['a|!|a(a)']],
  [
    'hides no change that came just before',
    `view.setState({ mark: '!' }); write('a')`,
    ['|', '|!|a', 'a|!|a(a)'],
  ],
  [
    'whose handler waits for the page gets all of it',
    `window.after = () => seen.push('after'); write('a')`,
    ['a|*|a(a)', 'after'],
  ],
  [
    'is in the whole page before Enter acts',
    `write('a'); write('b'); press('keydown', 'Enter'); send()`,
    ['|*|a', 'ab|*|ab(ab)', 'sent ab'],
  ],
  [
    'is in the whole page before a finger acts',
    `write('a'); press('keydown', 'b'); press('pointerdown'); send()`,
    ['|*|a', 'a|*|a(a)', 'sent a'],
  ],
])('a letter %s', async (_, steps, renders) => {
  // The steps are pasted into one function and run without a pause, so whatever is drawn between
  // two letters was forced by the second one.
  const { page, errors } = await open(search);
  await page.evaluate(
    `(async () => { const send = () => document.querySelector('button').click(); ${steps} })()`,
  );
  // Polls because the last render comes only after the typing has paused. Comparing the whole list
  // also catches renders too many.
  await expect.poll(() => page.evaluate('seen')).toEqual(renders);
  expect(errors).toEqual([]);
});

test('patches are in the state at once and come together in one render, then the update hook, then the callbacks', async () => {
  const { page, errors } = await open({
    template: '<p>{{ n }}</p><button onClick="{{ add }}">add</button>',
    logic: `state = { n: 0 };
      renderVals() { log.push('render ' + this.state.n); if (this.state.n === 7) throw new Error('seven');
        return { n: this.state.n, add: () => this.setState((s) => ({ n: s.n + 1 })) }; }
      componentDidUpdate() { log.push('updated ' + document.querySelector('p').textContent);
        if (this.state.n === 2) this.setState({ n: 3 });
        if (this.state.n >= 100) this.setState((s) => ({ n: s.n + 1 })); }`,
    helmet: '<script>window.log = [];</script>',
  });
  // Empties the log first, so each call sees its own entries alone, and goes on when the script
  // calls `done`.
  const steps = (script: string) => page.evaluate(`new Promise((done) => { log.length = 0; ${script} })`);
  // The state is 1 at once, and the function patch makes it 2 before anything is drawn, hence one
  // render. The update hook then asks for 3, but the waiting callback is served before that
  // render. The timer lets the second render get into the log.
  expect(
    await steps(`view.setState({ n: 1 }); log.push('now ' + view.state.n);
      view.setState((s) => ({ n: s.n + 1 }), () => { log.push('called'); setTimeout(() => done(log)); });`),
  ).toEqual(['now 1', 'render 2', 'updated 2', 'called', 'render 3', 'updated 3']);
  await page.getByRole('button').click();
  await expect.poll(() => page.locator('p').textContent()).toBe('4');
  expect(errors).toEqual([]);

  // The render throws at 7: the page keeps its last good 4, and the callback is called all the
  // same.
  await steps('view.setState({ n: 7 }, done)');
  expect(await page.locator('p').textContent()).toBe('4');
  // A failed render must not block the ones after it.
  await steps('view.setState({ n: 8 }, done)');
  expect(await page.locator('p').textContent()).toBe('8');
  // From 100 on the hook changes the state after each update, which would never end. The runtime
  // stops after 50 renders, from 100 to 149, and notes an error.
  await steps('view.setState({ n: 100 }, () => setTimeout(done))');
  expect(await page.locator('p').textContent()).toBe('149');
  expect(errors.map((error) => error.slice(0, 40))).toEqual([
    expect.stringContaining('Error: seven'),
    'The page has changed its state after eac',
  ]);
});

test('a second press finds what the first has changed, however busy the page is', async () => {
  const { page } = await open({
    template: '<button onClick="{{ save }}">save</button>',
    logic: `state = { busy: false }; saves = 0;
      renderVals() { return { save: () => { if (!this.state.busy) this.setState({ busy: true, n: ++this.saves }); } }; }`,
  });
  // Both presses are sent within one script, so no timer or frame can come between them. The
  // second is stopped only if `busy` is already true in the state when it arrives; otherwise
  // `saves` would be 2.
  const saves = await page.getByRole('button').evaluate((button) => {
    for (let press = 0; press < 2; press++) {
      button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
      button.dispatchEvent(new MouseEvent('click', { bubbles: true }));
    }
    return Reflect.get(Reflect.get(window, 'view'), 'saves');
  });
  expect(saves).toBe(1);
});

test('hover and focus styles prevail over the element’s own', async () => {
  const { page } = await open({
    template: `<button style="color:rgb(1, 1, 1);margin:99px" style-hover="color:rgb(2, 2, 2)" style-focus="color:{{ c }}">b</button>`,
    logic: `renderVals() { return { c: 'rgb(3, 3, 3)' }; }`,
  });
  const button = page.getByRole('button');
  const colour = () => button.evaluate((element) => getComputedStyle(element).color);
  // Read in three situations: untouched, hovered, and focused with the pointer still there. The
  // last shows that focus also prevails over hover, and that its style may hold a bound value.
  const seen = [await colour()];
  await button.hover();
  seen.push(await colour());
  await button.focus();
  seen.push(await colour());
  expect(seen).toEqual(['rgb(1, 1, 1)', 'rgb(2, 2, 2)', 'rgb(3, 3, 3)']);
});

test('the scripts of the helmet run once and before the page, which does without a missing one', async () => {
  const { page, errors } = await open({
    helmet: `<title>Probe</title><script>window.runs = (window.runs ?? 0) + 1;</script>
      <script src="./image-slot.js" defer></script><script src="./absent.js" async></script>`,
    template: '<p>{{ ready }}</p>',
    logic: `renderVals() { return { ready: window.runs + ' ' + Boolean(customElements.get('image-slot')) }; }`,
  });
  // The helmet's script has run exactly once, and `image-slot` was defined before the first render
  // despite its `defer`.
  expect(await page.locator('p').textContent()).toBe('1 true');
  // The four scripts are the runtime's own and the three of the helmet.
  expect(
    await page.evaluate(`[runs, document.title, document.head.querySelectorAll('script').length]`),
  ).toEqual([1, 'Probe', 4]);
  // The absent script is the one error allowed, and the page was drawn without it.
  expect(errors).toEqual([expect.stringContaining('404')]);
});

test('plain markup without logic is a page as well, and other pages are left alone', async () => {
  const slots =
    '<image-slot id="a" placeholder="Ảnh lớp"></image-slot><image-slot id="b" src="./no.png" placeholder="Bìa"></image-slot>';
  const printed = await open({
    body: `<x-dc><helmet><script src="./image-slot.js" defer></script><script src="./doc-page.js" defer></script></helmet>
      <doc-page size="a4"><section>${slots}<div style="height:400mm">long</div></section><section>2</section><section>3</section></doc-page></x-dc>`,
  });
  const slot = (id: string) => printed.page.locator(`.sc-host #${id}`);
  // The image of `b` cannot be loaded, which shows only after its request has failed, hence the
  // poll. Its placeholder then appears, as for `a`, which has no source.
  await expect.poll(() => slot('b').textContent()).toBe('Bìa');
  expect(await slot('a').textContent()).toBe('Ảnh lớp');
  // A source set later has to be noticed, and the placeholder becomes the image's alternative
  // text.
  await slot('a').evaluate((element) =>
    element.setAttribute(
      'src',
      'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7',
    ),
  );
  expect(await slot('a').locator('img').getAttribute('alt')).toBe('Ảnh lớp');
  // Latin-1 gives one character for each byte, so the binary file can be searched as text.
  const pdf = (await printed.page.pdf({ preferCSSPageSize: true })).toString('latin1');
  // The word boundary keeps `/Pages` out of the count. The three sections give three pages,
  // although the first holds a box of 400mm, taller than an A4 sheet.
  expect(pdf.match(/\/Type\s*\/Page\b/g)).toHaveLength(3);
  await printed.page.setViewportSize({ width: 360, height: 700 });
  // No wider than the screen means that the printed layout does not force sideways scrolling on a
  // phone.
  await expect.poll(() => printed.page.evaluate('document.documentElement.scrollWidth')).toBe(360);

  // The runtime is loaded here too, but without an `x-dc` element it must not change the body.
  const other = await open({ body: '<p>other</p>' });
  expect(await other.page.locator('body').innerHTML()).toBe('<p>other</p>');
  expect(other.errors).toEqual([]);
});
