import { isListed } from '../../common/centre/page-roles';
import type { DataOperations, Provider } from '../contract';
import { canOpen, knownRoles, pageRoles, roleLabels } from '../roles';
import { accountWrites } from './accounts/account-writes';
import { demoAccounts, signIn, signOut } from './accounts/accounts';
import { adminWorkReads } from './centre/admin-work';
import { centreReads } from './centre/centre';
import { classReport } from './centre/class-report';
import { certificateOperations } from './certificates/certificates';
import { classWrites } from './classes/class-writes';
import { classReads } from './classes/classes';
import { enrolmentWrites } from './classes/enrolment-writes';
import type { Core } from './core/core';
import { refusal } from './core/failure';
import { install } from './core/install';
import { readCalls } from './core/read-calls';
import { watchers } from './core/watchers';
import { writeCalls } from './core/write-calls';
import { adminOnly } from './core/writing';
import { courseworkOperations } from './coursework/coursework';
import { workReads } from './coursework/work';
import { fileOperations } from './files/files';
import { materialReads } from './materials/materials';
import { sessionPlanWrites } from './materials/session-plans';
import { familyOperations } from './people/family-links';
import { peopleReads } from './people/people';
import { peopleWrites } from './people/people-writes';
import { clashReads } from './schedule/clashes';
import { scheduleOperations } from './schedule/schedule';
import { sessionReads } from './schedule/sessions';
import { siteContentWrites } from './website/site-content';

/** Each function makes the operations of one subject. No operation is made twice. */
const families: readonly ((core: Core) => Partial<DataOperations>)[] = [
  watchers,
  classReads,
  peopleReads,
  sessionReads,
  workReads,
  materialReads,
  centreReads,
  adminWorkReads,
  clashReads,
  classReport,
  readCalls,
  writeCalls,
  classWrites,
  enrolmentWrites,
  peopleWrites,
  accountWrites,
  siteContentWrites,
  sessionPlanWrites,
  courseworkOperations,
  familyOperations,
  fileOperations,
  certificateOperations,
  scheduleOperations,
];

const forAdministrators: readonly (keyof DataOperations)[] = [
  'listPeople',
  'listPeoplePage',
  'searchPeoplePage',
  'countPeople',
  'listFamilyLinksPage',
  'countFamilyLinks',
  'adminOpsByScreen',
  'adminReport',
  'adminSiteContent',
  'listAuditPage',
  'auditLog',
  'certHistory',
];

/**
 * The provider object over an offline core. Its members and operations are ordinary properties: an edition, or a page
 * that wraps the provider, replaces them one by one.
 */
export function offlineProvider(core: Core): Provider {
  for (const family of families) install(core, family(core));
  for (const name of forAdministrators) keepForAdministrators(core, name);
  const accounts = demoAccounts(core);
  return {
    get state() {
      return core.state;
    },
    subscribe: (listener) => core.subscribe(listener),
    data: withEveryName(core.operations),
    roleLabels,
    knownRoles,
    pageRoles,
    can: (page) => canOpen(core.state, page),
    isProtected: (page) => isListed(pageRoles, page),
    signIn: (email, password) => signIn(core, email, password),
    signOut: () => signOut(core),
    async resetPassword() {
      throw refusal('Demo không gửi email. Chọn vai trong thanh DEMO.');
    },
    seedPassword: accounts[0]?.password ?? '',
    seedAccounts: accounts,
    storageBlocked: () => false,
    fileContextEpoch: () => core.fileEpoch,
    dropOpenFiles: () => core.dropOpenFiles(),
    revokeOpenBlob: (url) => core.environment.urls.revoke(url),
  };
}

function keepForAdministrators(core: Core, name: keyof DataOperations): void {
  const operation = core.operations[name];
  if (!operation) return;
  Reflect.set(core.operations, name, async (...given: unknown[]) => {
    if (!core.rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị demo được đọc dữ liệu quản trị.');
    return Reflect.apply(operation, undefined, given);
  });
}

/**
 * Answers every name, so that pages written for the cloud run offline: an operation that is missing here fails when it
 * is called, and a missing watcher never calls back. Nothing answers to `then`, else awaiting the table would hang.
 */
export function withEveryName(operations: Partial<DataOperations>): DataOperations {
  const answers: ProxyHandler<Partial<DataOperations>> = {
    get(table, name) {
      if (Object.hasOwn(table, name)) return Reflect.get(table, name);
      if (typeof name !== 'string' || name === 'then') return undefined;
      if (name.startsWith('watch')) return () => () => {};
      return async () => {
        console.info('[Quilo DEMO] Chưa mô phỏng:', name);
        throw refusal(`Mục này chưa mô phỏng trong bản demo: ${name}. Hệ thống tài khoản sẽ nối sau.`);
      };
    },
  };
  // The compiler cannot know that the proxy answers the missing names.
  return new Proxy(operations, answers) as DataOperations;
}
