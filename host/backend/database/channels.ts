/**
 * The transport under the client's two streams. It sends by short POSTs, numbered so that they can be repeated, and
 * hears through one GET that is held open.
 */
import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import type { Unread } from '../../../src/common/record';
import { type Asked, type Backend, LostAnswer, limits, parseJson, readForm } from '../http';
import { asRefusal, malformed, Refusal } from '../refusal';
import type { Caller } from '../services';
import { callerOf } from '../tokens';

/** A stream's way back to its client. */
export interface Line {
  send(...messages: readonly object[]): void;
  /** Tells the client why the stream is over. What else it has sent is ignored: it sends that again. */
  fail(error: unknown): void;
}

export interface Stream {
  /** The next message waits for what this one returns. */
  receive(message: Unread): void | Promise<void>;
  close?(): void;
}

export type OpenStream = (backend: Backend, caller: Caller | null, line: Line) => Stream;

const keepAliveMs = 20_000;
const abandonedMs = 60_000;
const mostChannels = 500;
/** The client sends no more in one POST. */
const mostWaiting = 1000;
/** Far more than the largest centre's records: whoever leaves so many unconfirmed is not reading. */
const mostUnconfirmed = 100_000;
/** A browser opens six connections to one host. With so many held, each is let go soon, or the third tab would hang. */
const crowd = { held: 5, holdMs: 200 };
const noop = ['noop'];

/** The length counts UTF-16 units, not bytes. */
function frame(content: unknown): string {
  const json = JSON.stringify(content);
  return `${json.length}\n${json}`;
}

class Channel implements Line {
  readonly id = randomUUID();
  lastSent = 0;
  held: { readonly response: ServerResponse; readonly once: boolean; upTo: number } | undefined;
  stream: Stream | undefined;
  private unconfirmed: [id: number, messages: readonly unknown[]][] = [];
  private readonly early = new Map<number, string>();
  private expected = 0;
  private turn = Promise.resolve();
  private timer: NodeJS.Timeout | undefined;

  constructor(private readonly forget: (id: string) => void) {
    this.after(abandonedMs, () => this.close());
  }

  send(...messages: readonly object[]): void {
    for (const message of messages) this.unconfirmed.push([++this.lastSent, [message]]);
    if (this.unconfirmed.length > mostUnconfirmed) this.close();
    else this.flush();
  }

  fail(error: unknown): void {
    if (error instanceof LostAnswer) this.close();
    else if (this.stream) this.send(asRefusal(error).body);
    this.endStream();
  }

  /** Takes a POST's messages, each once and in the client's order. */
  accept(form: URLSearchParams): void {
    const offset = Number(form.get('ofs'));
    for (const [name, message] of form) {
      const place = offset + Number(/^req(\d+)___data__$/.exec(name)?.[1]);
      if (place >= this.expected) this.early.set(place, message);
    }
    if (this.early.size > mostWaiting) {
      this.fail(malformed('Too many messages are waiting.'));
      this.early.clear();
    }
    for (; this.early.has(this.expected); this.early.delete(this.expected++)) {
      const message = this.early.get(this.expected) ?? '';
      this.turn = this.turn
        .then(() => this.stream?.receive(parseJson(message)))
        .catch((error) => this.fail(error));
    }
  }

  confirm(id: number): void {
    this.unconfirmed = this.unconfirmed.filter(([sent]) => !(sent <= id));
  }

  /** `once`: the client reads the answer only when it has ended. */
  hold(response: ServerResponse, once: boolean): void {
    this.release();
    this.held = { response, once, upTo: 0 };
    response.writeHead(200, { 'content-type': 'text/plain; charset=utf-8' });
    response.on('close', () => this.held?.response === response && this.release());
    this.after(keepAliveMs, () => this.releaseWithNoop());
    // A client that hears nothing at first takes the line for a buffering one.
    if (!once && !this.unconfirmed.length) this.unconfirmed.push([++this.lastSent, noop]);
    this.flush();
  }

  releaseSoon(): void {
    if (this.held) this.after(crowd.holdMs, () => this.releaseWithNoop());
  }

  close(): void {
    this.release();
    clearTimeout(this.timer);
    this.endStream();
    this.forget(this.id);
  }

  private endStream(): void {
    this.stream?.close?.();
    this.stream = undefined;
  }

  private flush(): void {
    const { held } = this;
    if (!held) return;
    const due = this.unconfirmed.filter(([id]) => id > held.upTo);
    if (!due.length) return;
    held.response.write(frame(due));
    held.upTo = this.lastSent;
    if (held.once) this.release();
  }

  /** The client takes an answer without any frame for a failure. Its next GET confirms what it has heard. */
  private releaseWithNoop(): void {
    this.unconfirmed.push([++this.lastSent, noop]);
    this.flush();
    this.release();
  }

  private release(): void {
    this.held?.response.end();
    this.held = undefined;
    this.after(abandonedMs, () => this.close());
  }

  private after(ms: number, action: () => void): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(action, ms).unref();
  }
}

export class Channels {
  private readonly open = new Map<string, Channel>();

  async answer(backend: Backend, { request, response, url }: Asked, openStream: OpenStream): Promise<void> {
    const form = await readForm(request, limits.records);
    const query = url.searchParams;
    const reply = (status: number, text: string) =>
      void response.writeHead(status, { 'content-type': 'text/plain; charset=utf-8' }).end(text);
    if (!query.has('SID')) {
      // A foreign page can send a GET without naming its origin, and would use up the streams.
      if (request.method !== 'POST') throw malformed('A stream is opened by a POST.');
      const { id } = this.begin(backend, form, openStream);
      return reply(200, frame([[0, ['c', id, '', 8, 12, 30_000]]]));
    }
    const channel = this.open.get(query.get('SID') ?? '');
    if (query.get('TYPE') === 'terminate') {
      channel?.close();
      return reply(200, '');
    }
    if (!channel) return reply(400, 'Error: Unknown SID');
    channel.confirm(Number(query.get('AID')));
    if (request.method === 'POST') {
      channel.accept(form);
      return reply(200, frame([1, channel.lastSent, 0]));
    }
    channel.hold(response, query.get('CI') === '1');
    const held = [...this.open.values()].filter((other) => other.held);
    if (held.length >= crowd.held) channel.releaseSoon();
  }

  closeAll(): void {
    for (const channel of this.open.values()) channel.close();
  }

  private begin(backend: Backend, form: URLSearchParams, openStream: OpenStream): Channel {
    if (this.open.size >= mostChannels) throw new Refusal('resource-exhausted', 'Too many streams are open.');
    const channel = new Channel((id) => this.open.delete(id));
    this.open.set(channel.id, channel);
    try {
      const authorization = /^authorization:(.*)$/im.exec(form.get('headers') ?? '')?.[1];
      channel.stream = openStream(backend, callerOf(backend, authorization), channel);
      channel.accept(form);
    } catch (error) {
      channel.send(asRefusal(error).body);
    }
    return channel;
  }
}
