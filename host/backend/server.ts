/** One handler for every service of the backend. They are told apart by the ending of the path, so any host may stand before it. */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { urlOf } from '../mount';
import { answerCallable, answerFileFunction } from './calls';
import { Channels } from './database/channels';
import { answerDatabase } from './database/rest';
import { openListen, openWrites } from './database/streams';
import { type Asked, type Backend, LostAnswer, type Probe, sendJson } from './http';
import { asRefusal, denied, Refusal } from './refusal';
import type { Functions, Services } from './services';
import { answerSignIn } from './sign-in';
import { answerStorage } from './storage';
import { callerOf } from './tokens';

export interface BackendServer {
  /** Never throws. */
  handle(request: IncomingMessage, response: ServerResponse): Promise<void>;
  /** The clients open new ones by themselves. */
  closeStreams(): void;
}

type Route = readonly [path: RegExp, answer: (asked: Asked, first: string, second: string) => unknown];

const unwatched: Probe = { around: async (_, work) => work(), recordsSent() {} };

export function backendServer(services: Services, functions: Functions, probe = unwatched): BackendServer {
  const backend: Backend = { ...services, probe };
  const channels = new Channels();
  const routes: readonly Route[] = [
    [/\/v0\/b\/([^/]+)\/o\/?(.*)$/, (asked, bucket, path) => answerStorage(backend, asked, bucket, path)],
    [/\/Listen\/channel$/, (asked) => channels.answer(backend, asked, openListen)],
    [/\/Write\/channel$/, (asked) => channels.answer(backend, asked, openWrites)],
    [
      /\/v1\/(projects\/.+):(batchGet|commit|runAggregationQuery)$/,
      (asked, parent, verb) => answerDatabase(backend, asked, parent, verb),
    ],
    [/\/v1\/(accounts:\w+|token)$/, (asked, name) => answerSignIn(backend, asked, name)],
    [/\/learnerWorkFile$/, (asked) => answerFileFunction(backend, functions, asked, 'learnerWorkFile')],
    [/\/certificateFile$/, (asked) => answerFileFunction(backend, functions, asked, 'certificateFile')],
    [/\/(\w+)$/, (asked, name) => answerCallable(backend, functions, asked, name)],
    // The provider asks here whether an emulator is running.
    [/^\/$/, ({ response }) => sendJson(response, { ready: true })],
  ];

  async function route(request: IncomingMessage, response: ServerResponse): Promise<unknown> {
    admit(request, response);
    if (request.method === 'OPTIONS') return response.writeHead(204).end();
    const url = urlOf(request);
    const asked = { request, response, url, caller: callerOf(backend, request.headers.authorization) };
    for (const [path, answer] of routes) {
      const [found, first = '', second = ''] = path.exec(url.pathname) ?? [];
      if (found) return answer(asked, first, second);
    }
    throw new Refusal('not-found', 'The local backend has nothing at this address.');
  }

  return {
    async handle(request, response) {
      try {
        await route(request, response);
      } catch (error) {
        if (error instanceof LostAnswer || response.headersSent) return void response.destroy();
        const refusal = asRefusal(error);
        sendJson(response, refusal.body, refusal.httpStatus);
      }
    },
    closeStreams: () => channels.closeAll(),
  };
}

const thisMachine = /^(127\.0\.0\.1|::1|::ffff:127\.0\.0\.1)$/;
const localHost = /^(http:\/\/)?(([\w-]+\.)*localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/** The seed's password is no secret, so neither another machine nor a foreign page in this one's browser gets in. */
function admit({ socket, headers }: IncomingMessage, response: ServerResponse): void {
  const { host = '', origin = host } = headers;
  // Chromium silently repeats a POST that dies on a reused connection, which would hide a lost answer.
  response.setHeader('connection', 'close');
  response.setHeader('cache-control', 'no-store');
  response.setHeader('x-content-type-options', 'nosniff');
  if (!thisMachine.test(socket.remoteAddress ?? '') || !localHost.test(host) || !localHost.test(origin))
    throw denied();
  response.setHeader('access-control-allow-origin', origin);
  response.setHeader('access-control-allow-credentials', 'true');
  response.setHeader('access-control-allow-methods', 'GET, POST');
  response.setHeader('access-control-allow-headers', headers['access-control-request-headers'] ?? '');
}
