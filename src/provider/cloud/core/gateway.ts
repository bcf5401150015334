/** Every call of the server's functions passes here. */
import { failureWords, isUnsure } from '../../../common/outcome';
import { fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { CallableName } from '../../../rules/access/trusted-calls';
import type { CallAnswer, CallableOperations } from '../../contract';
import { region } from '../platform/backend';
import type { Cloud } from './cloud';
import { codeOf, loaded, messageOf } from './errors';
import type { CloudOperations } from './operations';

type Gate = NonNullable<typeof globalThis.OETrustedOp>;

const staffActions = [
  ...['staffHandoverAndStop', 'staffRestore', 'authLock', 'authUnlock'],
  ...['classReassignStaff', 'classRecordReview', 'subSessionRecord'],
];

/** `slot` keeps the id of a write that has not succeeded yet, so that its retry is not written twice. */
export function gateway(cloud: Cloud, slot: Pick<CloudOperations, '_pendingOp'>): CallableOperations {
  return {
    async callReadOp(name, input) {
      const gate = loaded(globalThis.OETrustedOp, 'Chưa nối được phần xử lý phía máy chủ.');
      return send(cloud, gate, name, bodyOf(input));
    },

    async callTrustedOp(name, input) {
      const gate = loaded(
        globalThis.OETrustedOp,
        'Chưa thực hiện được thao tác này: phần xử lý phía máy chủ chưa sẵn sàng.',
      );
      const body = bodyOf(input);
      let opId = text(body.opId);
      if (!opId) {
        const fp = fingerprintOf(name, body);
        opId = slot._pendingOp?.fp === fp ? slot._pendingOp.opId : newOperationId();
        slot._pendingOp = { fp, opId };
      }
      const release = () => {
        if (slot._pendingOp?.opId === opId) slot._pendingOp = null;
      };
      try {
        const answer = await send(cloud, gate, name, { ...body, opId });
        release();
        return answer;
      } catch (error) {
        // The server knows the id from another write, and would refuse this one under it for ever.
        if (codeOf(error).endsWith('already-exists') || messageOf(error).includes('operationId đã dùng'))
          release();
        throw error;
      }
    },
  };
}

/** A copy without the undefined fields: the client would send them as null, which the server reads as "empty it". */
function bodyOf(input: unknown): Unread {
  return fields(JSON.parse(JSON.stringify(input ?? {})));
}

function fingerprintOf(name: string, body: Unread): string {
  const { OECertOps, OECatalog, OEStaffFn, OEEnrollOps } = globalThis;
  const owns = (actions?: readonly string[]) => actions?.includes(name);
  const rules =
    (owns(OECertOps?.ACTIONS) && OECertOps) ||
    (owns(OECatalog?.ACTIONS) && OECatalog) ||
    (owns(staffActions) && OEStaffFn) ||
    OEEnrollOps;
  const byRules = rules?.opFingerprint(name, body);
  // A `raw` one says nothing of the content: two different writes would share an id, and one get the other's answer.
  return byRules && !byRules.startsWith(`${name}:{"raw":`) ? byRules : `${name}:${JSON.stringify(body)}`;
}

function newOperationId(): string {
  return globalThis.crypto?.randomUUID?.() ?? `op_${Date.now()}_${Math.random().toString(16).slice(2)}`;
}

async function send<Name extends CallableName>(
  cloud: Cloud,
  gate: Gate,
  name: Name,
  payload: Unread,
): Promise<CallAnswer<Name>> {
  const emu = cloud.isLocal ? (globalThis.OE_ENROLL_EMU ?? globalThis.OE_FN_EMU) : undefined;

  async function ask(): Promise<CallAnswer<Name>> {
    const { backend, visit } = cloud;
    if (!backend) throw new Error('Chưa nối Firebase — không gọi Functions cloud.');
    const client = backend.library.functions;
    const functions = client.getFunctions(backend.app, region);
    // The gate reads a missing host as this machine. Left unconnected, the call would go to the cloud.
    if (emu?.functions)
      client.connectFunctionsEmulator(functions, emu.functions.host || '127.0.0.1', emu.functions.port);
    const call = client.httpsCallable<Unread, CallAnswer<Name>>(functions, name);
    return (await visit.during(() => call(payload))).data;
  }

  /** People read the message as it is, and the client's own are English. Of a lost answer the code tells all. */
  const invoke = () =>
    ask().catch((error: unknown) => {
      const isLost = codeOf(error) !== '' && isUnsure(error);
      throw Object.assign(fields(error), { message: isLost ? '' : failureWords(error) });
    });

  if (cloud.isLocal) return gate.callOrReject({ name, payload, emu, invoke });
  if (!gate.assertCallableName(name)) throw new Error(`Callable không nằm trong danh sách tin cậy: ${name}`);
  return invoke();
}
