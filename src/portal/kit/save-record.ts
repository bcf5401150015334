import type { Change } from '../../common/edits';
import type { Unread } from '../../common/record';
import { text } from '../../common/text';
import type { DataOperations } from '../../provider/contract';
import type { Portal } from '../portal';
import { type Attempt, type Save, save } from './save';

interface RecordSave<Typed, Stored, Answer>
  extends Omit<Save<unknown, Answer>, 'content' | 'ask' | 'changes' | 'corrects'> {
  /** Empty for a new record. */
  readonly id: string;
  readonly typed: Typed;
  /** The `form`, or the `Editing`, that was filled with the record. */
  readonly form: {
    changes(typed: NoInfer<Typed>, stored: Stored | null, isWritten: boolean): readonly Change[];
  };
  /** The record as it stands now, as the form is filled with it. */
  readonly read: (data: DataOperations, id: string) => Promise<Stored | null>;
  readonly ask: (data: DataOperations, typed: Typed, attempt: RecordAttempt) => Promise<Answer>;
  /** Where the answer names the record that was made, when that is not its `id`. */
  readonly madeId?: (answer: Unread) => unknown;
}

interface RecordAttempt extends Attempt {
  readonly id: string;
}

/**
 * `save` for a form that makes a record or changes one. What somebody else has changed in a stored record is shown before
 * anything is written. A new one is made once, also when its answer is lost and the form is corrected before the next
 * try.
 *
 * ```ts
 * saveRecord(page, {
 *   busy: 'roomBusy',
 *   id: page.state.roomId,
 *   typed: roomForm.read(),
 *   form: roomForm,
 *   read: (data, id) => data.getCatalogDoc('room', id),
 *   ask: (data, typed, { id, opId }) => data.catalogSave({ kind: 'room', id, ...typed }, opId),
 *   done: () => page.closeModal('done'),
 *   failed: (error) => page.setState({ roomError: reasonOf(error, 'Chưa lưu được.') }),
 * });
 * ```
 */
export function saveRecord<Typed, Stored, Answer>(
  page: Portal,
  {
    id,
    typed,
    form,
    read,
    ask,
    madeId = ({ id: made }) => made,
    ...write
  }: RecordSave<Typed, Stored, Answer>,
): Promise<boolean> {
  return save(page, {
    ...write,
    content: { id, typed },
    changes: async (data, said, isWritten) =>
      form.changes(said.typed, said.id ? await read(data, said.id) : null, isWritten),
    // What was sent to a record that stands is found there, or else nobody wants it any more.
    corrects: id ? undefined : (said, answer) => ({ ...said, id: said.id || text(madeId(answer)) }),
    ask: (data, said, attempt) => ask(data, said.typed, { ...attempt, id: said.id }),
  });
}
