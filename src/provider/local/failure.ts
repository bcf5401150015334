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
