/** The provider's own writes, for a phone that has sent one. */
import { entryOf, fields, isRecord, mapped } from '../../src/common/record';
import { text } from '../../src/common/text';
import type { Core } from '../../src/provider/local/core/core';
import { isWrite, sizes } from '../../src/provider/shared-demo/protocol';
import { malformed } from '../backend/refusal';
import { asProviderSays, type Endpoint, forbidden } from './input';

export function perform(core: Core, method: string, ...args: readonly unknown[]): Promise<unknown> {
  const operation = isWrite(method) && entryOf(fields(core.operations), method);
  if (typeof operation !== 'function') throw malformed('Thao tác này không có trong demo chung.');
  return asProviderSays(async () => operation(...args));
}

/** Their second argument is a file. Anything that only looks like one would pass the provider's checks. */
const takesFile = ['submitWork', 'saveMaterial', 'certUpload'];

export const runOperation: Endpoint = ({ core }, { method, args }) => {
  if (!Array.isArray(args) || args.length > 8) throw malformed('Thiếu nội dung cần lưu.');
  const given = args.map(decoded);
  if (takesFile.includes(text(method)) && given[1] && !(given[1] instanceof File)) {
    throw malformed('Tệp không hợp lệ.');
  }
  return perform(core, text(method), ...given);
};

function decoded(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(decoded);
  if (!isRecord(value)) return value;
  if (!isRecord(value.$file)) return mapped(value, decoded);
  const { name, type, base64 } = value.$file;
  const bytes = Buffer.from(text(base64), 'base64');
  if (bytes.length > sizes.inlineFile) throw malformed('Demo kết nối nhận tệp tối đa 512 KB.');
  return new File([bytes], text(name), { type: text(type) });
}

export const startMaterial: Endpoint = ({ core, user, uploads }, input) => {
  const payload = fields(decoded(input.payload));
  const { rights } = core;
  if (!rights.identityStaff() || (payload.classId && !rights.canClass(payload.classId))) {
    throw forbidden('Không có quyền sửa học liệu.');
  }
  return uploads.start(user.uid, 'material', input, payload);
};

export const commitMaterial: Endpoint = ({ core, user, uploads }, { id }) => {
  const { file, details } = uploads.finish(user.uid, 'material', id);
  return perform(core, 'saveMaterial', details, file);
};
