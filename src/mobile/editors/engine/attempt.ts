import { isUnsure, unconfirmed } from '../../../common/outcome';
import { fields, type Unread } from '../../../common/record';
import type { PhoneRuntime } from '../../../runtime/phone';

type Call = PhoneRuntime['read'];

/**
 * One press of a form's button. Run again after a lost answer it comes word for word to the same write: whatever was
 * answered the first time is not asked anew.
 */
export class Attempt<Result> {
  /** By their questions. */
  private readonly answers = new Map<string, Promise<unknown>>();
  /** The answer of a write was lost, so nobody knows whether it is stored. */
  isUnsettled = false;
  /** What the last write answered with. */
  stored: Unread = {};

  constructor(
    private readonly runtime: PhoneRuntime,
    private readonly work: (runtime: PhoneRuntime) => Promise<Result>,
  ) {}

  run(): Promise<Result> {
    const once = (call: Call, follow: (answer: Promise<unknown>) => Promise<unknown>) =>
      new Proxy(call, {
        apply: (ask, self, given) => {
          const question = JSON.stringify(given);
          const answer = this.answers.get(question) ?? follow(Reflect.apply(ask, self, given));
          this.answers.set(question, answer);
          answer.catch(() => this.answers.delete(question));
          return answer;
        },
      });
    const read = once(this.runtime.read, (answer) => answer);
    const write = once(this.runtime.write, (answer) => this.settled(answer));
    return this.work({ ...this.runtime, read, write });
  }

  private async settled(answer: Promise<unknown>): Promise<unknown> {
    try {
      const stored = await answer;
      this.isUnsettled = false;
      this.stored = fields(stored);
      return stored;
    } catch (error) {
      this.isUnsettled = isUnsure(error);
      throw this.isUnsettled ? unconfirmed(error) : error;
    }
  }
}
