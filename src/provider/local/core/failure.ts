import { fields } from '../../../common/record';

const notSimulated = 'Thao tác này chưa mô phỏng trong bản demo; hệ thống thật sẽ nối sau.';

/** Every refusal carries a code for the caller and a message to show. */
export class Failure extends Error {
  readonly code: string;
  readonly conflicts?: readonly string[];
  rollbackError?: unknown;

  constructor(
    code: string,
    message: string,
    details: { cause?: unknown; conflicts?: readonly string[] } = {},
  ) {
    super(message, 'cause' in details ? { cause: details.cause } : undefined);
    this.code = code;
    if (details.conflicts) this.conflicts = details.conflicts;
  }
}

/** The offline provider's ordinary refusal. */
export function refusal(message = notSimulated): Failure {
  return new Failure('demo-only', message);
}

/** The device refused to keep a change. A cause that is such a failure already is passed on as it is. */
export function storageFailure(cause: unknown): Failure {
  const code = 'demo-storage-failed';
  if (cause instanceof Failure && cause.code === code) return cause;
  const message =
    'Không lưu được thay đổi demo trên thiết bị. Kiểm tra dung lượng rồi thử lại; thao tác chưa được lưu.';
  const failure = new Failure(code, message, { cause });
  const { rollbackError } = fields(cause);
  if (rollbackError) failure.rollbackError = rollbackError;
  return failure;
}
