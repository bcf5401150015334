import { fields, isRecord } from '../../common/record';
import { text } from '../../common/text';
import { UNREADABLE_FILE } from '../../common/upload';
import type { Connection } from './connection';
import { isWrite, sizes, type Written } from './protocol';
import { uploadMaterial } from './uploads';
import { persist, refusals, write } from './writes';

/** From now on a read begins with the server's newest records, and a write is made there. */
export function shareOperations(connection: Connection): void {
  const { data } = connection.provider;
  for (const [name, local] of Object.entries(data)) {
    if (name.startsWith('watch')) continue;
    const read = async (...given: unknown[]) => {
      await connection.readiness;
      if (connection.expired) throw new Error('Phiên demo đã hết hạn. Đăng nhập lại để tiếp tục.');
      // A material that was withdrawn a second ago must not open.
      await connection.pull({ force: name === 'openMaterial' });
      return Reflect.apply(local, data, given);
    };
    Reflect.set(data, name, isWrite(name) ? (...given: unknown[]) => send(connection, name, given) : read);
  }
}

async function send(connection: Connection, method: string, given: unknown[]): Promise<unknown> {
  await connection.signedIn('Đăng nhập demo chung trước khi lưu.');
  const [payload, file] = given;
  if (method === 'saveMaterial' && file instanceof Blob) return uploadMaterial(connection, payload, file);
  const sameSession = connection.guard(refusals.changed);
  // JSON would make a null of an argument that was left out, and a null gets no default.
  while (given.length > 0 && given[given.length - 1] === undefined) given.pop();
  const args = await encoded(given);
  sameSession();
  const { selectedStudentUid } = connection.provider.state.user ?? {};
  // A roll is saved learner by learner: one's mark is no correction of another's.
  const subject = given.filter((argument) => typeof argument === 'string');
  return write(connection, {
    ...refusals,
    name: [method, ...subject].join(' '),
    content: JSON.stringify([args, selectedStudentUid]),
    args,
    send: (operation, attempt) =>
      persist(
        connection,
        () => connection.json<Written>('/op', { ...operation, method, args, selectedStudentUid }),
        attempt,
      ),
  });
}

async function encoded(value: unknown): Promise<unknown> {
  if (value instanceof Blob) return { $file: await inlineFile(value) };
  if (Array.isArray(value)) return Promise.all(value.map(encoded));
  if (!isRecord(value)) return value;
  const members = Object.entries(value).map(async ([key, member]) => [key, await encoded(member)]);
  return Object.fromEntries(await Promise.all(members));
}

async function inlineFile(file: Blob): Promise<object> {
  if (file.size > sizes.inlineFile) {
    throw new Error('Demo kết nối nhận tệp tối đa 512 KB. Học liệu lớn dùng link tải.');
  }
  const content = await file.arrayBuffer().catch((cause: unknown) => {
    throw new Error(UNREADABLE_FILE, { cause });
  });
  const bytes = new Uint8Array(content);
  return {
    name: text(fields(file).name) || 'demo-file',
    type: file.type || 'application/octet-stream',
    base64: btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')),
  };
}
