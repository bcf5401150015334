import type { IncomingMessage, ServerResponse } from 'node:http';
import { finite } from '../../src/common/number';
import { entryOf, fields, type Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import { accountFor } from '../../src/provider/local/accounts/accounts';
import { sizes } from '../../src/provider/shared-demo/protocol';
import { LostAnswer, limits, readBody, sendBytes, sendJson } from '../backend/http';
import { Refusal } from '../backend/refusal';
import { urlOf } from '../mount';
import { type Centre, signedOut, type Turn } from './centre';
import { draftFromLibrary, publishSet } from './drafts';
import { uploadedFile } from './files';
import { writeOf } from './history';
import { inboxPage, markRead, pushMessages, registerDevice } from './inbox';
import { bodyOf, type Endpoint, forbidden } from './input';
import { commitSource, libraryFile, libraryFileSet, listing, startSource } from './library';
import { commitMaterial, runOperation, startMaterial } from './operations';
import { classLessonPlan, coursePlans, createCourse, publishPlan, savePlan } from './plans';
import { ownerOf, tokenFor } from './tokens';

/** These answer from the newest records, and leave the revision alone unless they change what phones hold. */
const requests: Readonly<Record<string, Endpoint>> = {
  'GET /file': uploadedFile,
  'GET /course-library': listing,
  'GET /course-library-file': libraryFile,
  'GET /course-library-file-info-set': libraryFileSet,
  'POST /course-source-start': startSource,
  'POST /course-source-commit': commitSource,
  'POST /course-create': createCourse,
  'GET /course-plan': coursePlans,
  'POST /course-plan-save': savePlan,
  'POST /course-plan-publish': publishPlan,
  'GET /class-lesson-plan': classLessonPlan,
  'GET /notifications': inboxPage,
  'POST /notification-read': markRead,
  'POST /push-device': registerDevice,
};

/** These name the revision that their person was looking at, and are answered with the new state. */
const writes: Readonly<Record<string, Endpoint>> = {
  'POST /op': runOperation,
  'POST /material-upload-commit': commitMaterial,
  'POST /material-library-draft': draftFromLibrary,
  'POST /material-library-publish-set': publishSet,
};

/** Room for an inline file in base64 beside its record, and for the longest plan. */
const largestJson = 4 * sizes.inlineFile;

export async function serve(
  centre: Centre,
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  response.setHeader('cache-control', 'no-store').setHeader('x-content-type-options', 'nosniff');
  try {
    const reply = await replyTo(centre, `${request.method} ${path}`, request);
    if (reply instanceof Blob) sendBytes(response, new Uint8Array(await reply.arrayBuffer()), reply.type);
    else sendJson(response, reply ?? {});
  } catch (error) {
    if (error instanceof LostAnswer) return;
    if (error instanceof Refusal) {
      return sendJson(response, { error: error.message, ...fields(error.details) }, error.httpStatus);
    }
    console.error(`The shared demo failed at ${path}:`, error);
    sendJson(response, { error: 'Máy chủ demo gặp lỗi; thao tác chưa được ghi.' }, 500);
  }
}

async function replyTo(centre: Centre, route: string, request: IncomingMessage): Promise<unknown> {
  if (isUnderForeignName(request)) throw forbidden('Demo chung không mở ở địa chỉ này.');
  if (route === 'POST /login') return login(centre, await bodyOf(request, limits.signIn));
  if (route === 'POST /push-messages') return pushMessages(centre, await bodyOf(request, limits.signIn));

  const uid = ownerOf(centre.key, request.headers.authorization);
  if (!uid) throw signedOut();
  if (route === 'POST /material-upload-chunk') {
    const part = await readBody(request, sizes.uploadPart);
    const { 'x-upload-id': id, 'x-upload-offset': offset } = request.headers;
    return (await centre.turn({ uid }, () => ({ offset: centre.uploads.append(uid, id, offset, part) })))
      .result;
  }

  const input = request.method === 'POST' ? await bodyOf(request, largestJson) : queryOf(request);
  const caller = { uid, selectedStudentUid: input.selectedStudentUid };
  if (route === 'GET /state') {
    const { state } = await centre.turn(caller, () => {});
    return input.revision === String(state.revision) ? { unchanged: true } : { state };
  }
  const stateWrite = () => writeOf(uid, input, finite(input.revision) ?? -1);
  if (route === 'POST /material-upload-start') {
    const started = await centre.turn(caller, (turn) => {
      centre.refuseChanged(stateWrite(), { collection: 'materials', key: text(fields(input.payload).id) });
      return startMaterial(turn, input);
    });
    return started.result;
  }
  const write = entryOf(writes, route);
  if (write) return centre.write(caller, stateWrite(), (turn) => write(turn, input));
  const endpoint = entryOf(requests, route);
  if (!endpoint) throw new Refusal('not-found', 'Demo chung không có chức năng này.');
  const work = (turn: Turn) => endpoint(turn, input);
  return (await (input.opId ? centre.write(caller, writeOf(uid, input), work) : centre.turn(caller, work)))
    .result;
}

/**
 * A foreign page can point its own name at this machine and then sign in with the demo's password, which is no secret.
 * A phone on the network comes by another address of the machine, under whatever name.
 */
function isUnderForeignName(request: IncomingMessage): boolean {
  const isLoopback = /^(::1|(::ffff:)?127\.[\d.]+)$/.test(request.socket.localAddress ?? '');
  return isLoopback && !/^(([\w-]+\.)*localhost|[\d.]+|\[.+\])$/.test(urlOf(request).hostname);
}

/** `assetId` alone may be repeated. */
function queryOf(request: IncomingMessage): Unread {
  const { searchParams } = urlOf(request);
  return { ...Object.fromEntries(searchParams), assetIds: searchParams.getAll('assetId') };
}

async function login(centre: Centre, { email, password }: Unread) {
  const account = accountFor(centre.core, text(email), text(password));
  if (!account) throw new Refusal('unauthenticated', 'Email hoặc mật khẩu chưa đúng.');
  const { state } = await centre
    .turn(account, () => {})
    .catch(() => Promise.reject(new Refusal('unauthenticated', 'Tài khoản đã ngừng hoạt động.')));
  return { token: tokenFor(centre.key, account.uid), state };
}
