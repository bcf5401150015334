/** Carries requests to the centre's functions and their answers back. */
import { fields, mapped } from '../../src/common/record';
import { type Asked, type Backend, limits, readBody, readJson, sendBytes, sendJson } from './http';
import { Refusal } from './refusal';
import type { Call, Functions } from './services';
import { isMap, Timestamp } from './store/values';

function callOf({ documents, accounts, files }: Backend, { caller }: Asked): Call {
  return { documents, accounts, files, caller };
}

/**
 * Goes through lists and maps to any depth, so a timestamp of 1.5 seconds inside a nested row
 * leaves as 1500.
 */
function withMillis(value: unknown): unknown {
  if (value instanceof Timestamp) return value.toMillis();
  if (Array.isArray(value)) return value.map(withMillis);
  return isMap(value) ? mapped(value, withMillis) : value;
}

/**
 * Nothing is caught here: a refusal from the function passes on to whoever called this.
 */
export async function answerCallable(backend: Backend, functions: Functions, asked: Asked, name: string) {
  const input = fields((await readJson(asked.request)).data);
  const exchange = { kind: 'call', names: [name], uid: asked.caller?.uid, input } as const;
  const result = await backend.probe.around(exchange, () =>
    functions.call(name, input, callOf(backend, asked)),
  );
  // A function that returns nothing answers `null`, because JSON would drop an undefined `result`
  // altogether.
  sendJson(asked.response, { result: withMillis(result) ?? null });
}

export async function answerFileFunction(
  backend: Backend,
  functions: Functions,
  asked: Asked,
  name: 'learnerWorkFile' | 'certificateFile',
): Promise<void> {
  const { request, response, url, caller } = asked;
  try {
    // The body is read inside the `try`, so a `Refusal` raised while reading is answered like one
    // from the function. `String` joins a repeated header's values with commas.
    const fileRequest = {
      method: request.method ?? 'GET',
      headers: mapped(request.headers, String),
      query: url.searchParams,
      body: await readBody(request, limits.file),
    };
    const answer = await backend.probe.around({ kind: 'call', names: [name], uid: caller?.uid }, () =>
      functions.file(name, fileRequest, callOf(backend, asked)),
    );
    if ('json' in answer) sendJson(response, answer.json);
    else sendBytes(response, answer.bytes, answer.contentType);
  } catch (error) {
    // Only refusals become an answer; any other error goes on to the caller. A `code` in the
    // refusal's details takes precedence over its general one, while the HTTP status is the
    // refusal's either way.
    if (!(error instanceof Refusal)) throw error;
    sendJson(response, { code: fields(error.details).code ?? error.code }, error.httpStatus);
  }
}
