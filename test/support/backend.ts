/** A backend of a test's own, whose traffic it can count and disturb. The top of `cloud.ts` shows how. */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { onTestFinished } from 'vitest';
import { functions } from '../../host/backend/functions';
import { type Exchange, LostAnswer, type Probe } from '../../host/backend/http';
import { freshServices } from '../../host/backend/open';
import { Refusal, type RefusalCode } from '../../host/backend/refusal';
import { backendServer } from '../../host/backend/server';
import type { Seed } from '../../host/backend/services';

type Kind = Exchange['kind'];

interface Aim {
  readonly times?: number;
  readonly uid?: string;
}

interface Trouble {
  /** Settles when the first request has met it. */
  readonly reached: Promise<void>;
  /** Spares further requests and lets delayed answers go. */
  stop(): void;
}

interface Trap {
  readonly catches: (exchange: Exchange) => boolean;
  readonly spring: <T>(work: () => T | Promise<T>) => Promise<T>;
}

const isNamed = ({ kind, names }: Exchange, wanted: Kind, name?: string) =>
  kind === wanted && (!name || names.includes(name));

function signal(): [promise: Promise<void>, settle: () => void] {
  let settle = () => {};
  const promise = new Promise<void>((resolve) => {
    settle = resolve;
  });
  return [promise, settle];
}

export async function watchedBackend(from: Seed) {
  const services = await freshServices(from);
  const { documents } = services;
  const asked: Exchange[] = [];
  const sent: [collection: string, count: number][] = [];
  const traps: Trap[] = [];
  let isConnected = true;

  const probe: Probe = {
    async around(exchange, work) {
      asked.push(exchange);
      const trap = traps.find(({ catches }) => catches(exchange));
      return trap ? trap.spring(work) : work();
    },
    recordsSent: (collection, count) => void sent.push([collection, count]),
  };
  const backend = backendServer(services, functions, probe);
  onTestFinished(() => backend.closeStreams());

  /** `before` runs in place of the work and may throw; `after` stands between the work and its answer. */
  function trouble(
    kind: Kind,
    name: string | undefined,
    { times = 1, uid }: Aim,
    steps: { before?: () => void; after?: (stopped: Promise<void>) => unknown },
  ): Trouble {
    const [reached, reach] = signal();
    const [stopped, stop] = signal();
    let left = times;
    traps.push({
      catches: (exchange) => left > 0 && isNamed(exchange, kind, name) && (!uid || uid === exchange.uid),
      async spring(work) {
        left -= 1;
        try {
          steps.before?.();
          return await work();
        } finally {
          reach();
          await steps.after?.(stopped);
        }
      },
    });
    return {
      reached,
      stop() {
        left = 0;
        stop();
      },
    };
  }

  return {
    services,
    asked,
    handle: async (request: IncomingMessage, response: ServerResponse) =>
      isConnected ? backend.handle(request, response) : void response.destroy(),

    get: (path: string) => documents.get(path),
    list: (collection: string) => documents.list(collection).map(([id, data]): Row => ({ ...data, id })),
    /** null removes the document. */
    set: (path: string, data: object | null) => void documents.commit([{ path, data }]),
    update: (path: string, patch: object) =>
      void documents.commit([{ path, data: { ...documents.get(path), ...patch } }]),

    count: (kind: Kind, name?: string) => asked.filter((exchange) => isNamed(exchange, kind, name)).length,
    /** Documents that went to a browser; what a function reads on the server does not count. */
    recordsRead: (collection?: string) =>
      sent.reduce((sum, [name, count]) => (!collection || name === collection ? sum + count : sum), 0),
    resetCounts() {
      asked.length = 0;
      sent.length = 0;
    },

    refuse: (
      kind: Kind,
      name?: string,
      { code = 'permission-denied', message = 'Máy chủ từ chối.', details, ...aim }: Aim & Reason = {},
    ) => trouble(kind, name, aim, { before: () => raise(new Refusal(code, message, details)) }),
    lose: (kind: Kind, name?: string, aim: Aim = {}) =>
      trouble(kind, name, aim, { after: () => raise(new LostAnswer()) }),
    delay: (kind: Kind, name?: string, aim: Aim = {}) =>
      trouble(kind, name, aim, { after: (stopped) => stopped }),
    disconnect() {
      isConnected = false;
      backend.closeStreams();
    },
    reconnect() {
      isConnected = true;
    },
  };
}

type Row = Readonly<Record<string, unknown> & { id: string }>;

interface Reason {
  readonly code?: RefusalCode;
  readonly message?: string;
  readonly details?: unknown;
}

function raise(error: Error): never {
  throw error;
}
