/**
 * Runs ahead of a page's own scripts and points what they ask of the cloud at the local backend. Page, provider and
 * client library stay as they are uploaded; this script is never part of them.
 */
const cloudHost = /^https:\/\/[\w.-]+\.(googleapis\.com|cloudfunctions\.net)(?=\/)/;

const local = (address: unknown) => String(address).replace(cloudHost, `${location.origin}/__/backend`);

const platformFetch = window.fetch.bind(window);
window.fetch = async (input, init) => {
  if (!(input instanceof Request)) return platformFetch(local(input), init);
  if (!cloudHost.test(input.url)) return platformFetch(input, init);
  const { url, method, headers, signal } = input;
  const body = method === 'GET' ? undefined : await input.arrayBuffer();
  return platformFetch(local(url), { method, headers, signal, body, ...init });
};

/** Has a method take the local address for its argument at `place`. */
function redirect(owner: object, method: string, place: number): void {
  const platform = Reflect.get(owner, method);
  Reflect.set(owner, method, function (this: unknown, ...given: unknown[]) {
    const changed = given.map((value, at) =>
      at === place && typeof value === 'string' ? local(value) : value,
    );
    return Reflect.apply(platform, this, changed);
  });
}

redirect(XMLHttpRequest.prototype, 'open', 1);
redirect(Navigator.prototype, 'sendBeacon', 0);

// The website's uploaded pictures and documents are stored under their address in the cloud.
redirect(Element.prototype, 'setAttribute', 1);
redirect(window, 'open', 0);
for (const { prototype } of [HTMLImageElement, HTMLIFrameElement]) {
  const source = { ...Object.getOwnPropertyDescriptor(prototype, 'src') };
  redirect(source, 'set', 0);
  Object.defineProperty(prototype, 'src', source);
}

export {};
