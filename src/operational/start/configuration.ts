/** The checks of the three files that lie beside the page. They keep the window on the centre's own project. */
import { fields, isRecord, type Unread } from '../../common/record';
import { cloudProject, cloudWebApp } from '../../settings';

const providerFile = 'auth.js';

export function validateConfig(config: unknown): Unread {
  const { apiKey, appId, authDomain, projectId, storageBucket } = fields(config);
  const isTheCentres =
    projectId === cloudProject &&
    authDomain === cloudWebApp.authDomain &&
    storageBucket === cloudWebApp.storageBucket &&
    typeof apiKey === 'string' &&
    apiKey.length >= 20 &&
    typeof appId === 'string' &&
    /^1:\d+:web:[a-f0-9]+$/i.test(appId);
  if (!isTheCentres)
    throw new Error(`Firebase config không khớp với Web app đã xác minh của ${cloudProject}.`);
  return Object.freeze(fields(config));
}

export function validateLoadOrder(order: unknown): readonly unknown[] {
  if (Array.isArray(order) && order.at(-1) === providerFile) return order;
  throw new Error(`Danh sách script production không hợp lệ hoặc thiếu ${providerFile} ở cuối.`);
}

/** A browser reads a backslash as a slash, and an escaped dot as a dot. */
export function productionPath(entry: unknown): string {
  if (typeof entry === 'string' && !/[/\\]|(\.|%2e){2}/i.test(entry)) return `production/${entry}`;
  throw new Error('Có đường dẫn script production không hợp lệ.');
}

/** What the record of a look at the server's reference key must say: that the key exists, and that nobody read or wrote anything. */
export const provenFacts = {
  project: cloudProject,
  document: 'serverKeys/materialRef',
  httpStatus: 200,
  exists: true,
  keyValidity: 'NOT_READ',
  businessWrites: 0,
  materialReferenceKeyReady: true,
};

function isProof(record: unknown): boolean {
  const proof = fields(record);
  const times = [proof.metadataObservedAt, proof.documentCreateTime, proof.documentUpdateTime];
  return (
    Object.entries(provenFacts).every(([name, value]) => proof[name] === value) &&
    Array.isArray(proof.fieldsReturned) &&
    proof.fieldsReturned.length === 0 &&
    times.every((time) => typeof time === 'string')
  );
}

export function validateSettings(settings: unknown): Unread {
  if (isRecord(settings) && settings.policy === 'read-only') {
    const isReady = fields(settings.capabilities).materialReferenceKeyReady;
    if (isReady === false || (isReady === true && isProof(settings.keyReferenceProof)))
      return Object.freeze(settings);
  }
  throw new Error('Cấu hình chỉ đọc hoặc bằng chứng khóa tham chiếu không hợp lệ.');
}
