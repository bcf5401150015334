/** Browsing a course's files, reading them, and adding one. */
import { randomUUID } from 'node:crypto';
import { sha256Of } from '../../src/common/sha256';
import { fold, text } from '../../src/common/text';
import {
  type AssetInfo,
  type LibraryItem,
  type Listing,
  sizes,
} from '../../src/provider/shared-demo/protocol';
import { malformed } from '../backend/refusal';
import {
  type Asset,
  assetNamed,
  assetsOf,
  courseNamed,
  coursesFor,
  courseToChange,
  sessionsOf,
  sourceItem,
  sourcePath,
} from './courses';
import { partOf } from './files';
import { type Endpoint, idList, sessionNumber, wholeNumber } from './input';

const pageSize = 50;

/** File names write a space as an underscore as often as not. */
const searchable = (words: unknown) => fold(text(words).replaceAll('_', ' '));

export const listing: Endpoint = (turn, query): Listing => {
  const courses = coursesFor(turn);
  if (!query.programId) return { courses };
  const course = courseNamed(turn, query.programId);
  const sessions = sessionsOf(turn, course);
  const sessionNo = query.sessionNo ? wholeNumber(query.sessionNo, 0, 9999, 'Buổi học không hợp lệ.') : null;
  const isOfSession = ({ sessionNos }: LibraryItem) =>
    sessionNo === null || (sessionNo === 0 ? sessionNos.length === 0 : sessionNos.includes(sessionNo));
  const found = assetsOf(turn, course)
    .map(({ item }) => item)
    .filter((item) => isOfSession(item) && searchable(item.name).includes(searchable(query.q)));

  const pages = Math.max(1, Math.ceil(found.length / pageSize));
  const page = Math.min(Math.max(1, Math.trunc(Number(query.page)) || 1), pages);
  return {
    courses,
    programId: course.programId,
    name: course.name,
    sessions: sessions.map(({ no, summary }) => ({ no, summary })),
    session: sessions.find(({ no }) => no === sessionNo) ?? null,
    items: found.slice((page - 1) * pageSize, page * pageSize),
    unavailable: [],
    total: found.length,
    page,
    pages,
  };
};

function infoOf({ item: { id, bytes, sha256, name }, mime }: Asset): AssetInfo {
  return { id, size: bytes, sha256, name, mime };
}

export const libraryFile: Endpoint = async (turn, { programId, assetId, info, offset }) => {
  const asset = assetNamed(assetsOf(turn, courseNamed(turn, programId)), assetId);
  return info === '1' ? infoOf(asset) : partOf(await asset.read(), offset);
};

export const libraryFileSet: Endpoint = async (turn, { programId, assetIds, content }) => {
  const all = assetsOf(turn, courseNamed(turn, programId));
  const assets = idList(assetIds, 200, 'Bộ nghe không hợp lệ.').map((id) => assetNamed(all, id));
  if (content !== '1') return { items: assets.map(infoOf) };
  if (assets.reduce((sum, { item }) => sum + item.bytes, 0) > 2 * sizes.downloadPart) {
    throw malformed('Bộ nghe quá lớn để tải một lần.');
  }
  const withContent = async (asset: Asset) => {
    const bytes = await (await asset.read()).arrayBuffer();
    return { ...infoOf(asset), content: Buffer.from(bytes).toString('base64') };
  };
  return { items: await Promise.all(assets.map(withContent)) };
};

export const startSource: Endpoint = (turn, input) => {
  const { programId } = courseToChange(turn, input.programId);
  if (input.rightsConfirmed !== true) throw malformed('Xác nhận quyền sử dụng tệp trước khi tải.');
  return turn.uploads.start(turn.user.uid, 'source', input, {
    programId,
    sessionNo: sessionNumber(input.sessionNo),
  });
};

export const commitSource: Endpoint = async (turn, { id }) => {
  const { core, own, user, uploads } = turn;
  const { file, details } = uploads.finish(user.uid, 'source', id);
  const { programId } = courseToChange(turn, details.programId);
  const sessionNo = sessionNumber(details.sessionNo);
  const { name, size } = file;
  const sha256 = await sha256Of(await file.arrayBuffer());
  // Whoever never got the answer sends the file again.
  const same = own.sources.find(
    (row) =>
      row.programId === programId &&
      row.sessionNo === sessionNo &&
      row.name === name &&
      row.sha256 === sha256,
  );
  if (same) return sourceItem(same);

  const source = { id: `upload_${randomUUID()}`, programId, sessionNo, name, size, sha256 };
  await core.environment.files.write(sourcePath(source), file);
  own.sources = [...own.sources, source];
  return sourceItem(source);
};
