import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { androidHost } from './android';
import { files } from './files';
import { answer, type Handler, type Mount, urlOf } from './mount';

interface Site {
  /** Where the built site stands. */
  readonly folder?: string;
  readonly mounts?: readonly Mount[];
}

/** The site on one origin, as the Android host serves it. The mounts are asked first, in their order. */
export function siteServer({ folder = 'dist', mounts = [] }: Site = {}): Server {
  const handlers = [
    refuseUnreadable,
    ...[...mounts, androidHost(folder)].map(({ handle }) => handle),
    frontDoor,
    files(folder),
  ];
  return createServer((request, response) => ask(handlers, request, response));
}

async function ask(
  handlers: readonly Handler[],
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const [handle, ...others] = handlers;
  try {
    if (handle) await handle(request, response, () => ask(others, request, response));
    else answer(response, 404, 'Not found');
  } catch (error) {
    console.error(`${request.method} ${request.url?.split('?')[0]} failed:`, error);
    if (response.headersSent) response.destroy();
    else answer(response, 500, 'The server failed');
  }
}

const refuseUnreadable: Handler = (request, response, next) => {
  try {
    urlOf(request);
  } catch {
    return answer(response, 400, 'Bad request');
  }
  return next();
};

const frontDoor: Handler = (request, response, next) =>
  urlOf(request).pathname === '/' ? response.writeHead(302, { location: '/lms/' }).end() : next();

/** Listens on the port (0: any free one), for this machine alone unless told otherwise, and answers the site's address. */
export function listen(server: Server, port: number, address = '127.0.0.1'): Promise<string> {
  const name = ['127.0.0.1', '0.0.0.0', '::', '::1'].includes(address) ? 'localhost' : address;
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, address, () => {
      const bound = server.address();
      resolve(`http://${name}:${typeof bound === 'object' && bound ? bound.port : port}`);
    });
  });
}
