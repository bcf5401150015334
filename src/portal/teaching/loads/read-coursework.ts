import { fields } from '../../../common/record';
import type { DataOperations, ListedAssignment, Row, VersionRow } from '../../../provider/contract';
import type { ClassRecord, Grade, Submission } from '../../../records';
import type { SubmissionStats } from '../../../rules/centre/aggregates';
import type { Still } from '../../kit/load';
import { eachOnce } from './rows';

export interface Coursework {
  readonly asgs: readonly ListedAssignment[];
  readonly subs: readonly Row<Submission>[];
  readonly grades: readonly Row<Grade>[];
  readonly stats: readonly Row<SubmissionStats>[];
}

/** One query of each kind for each class, never one for each assignment. */
export async function fetchWorkForClasses(
  data: DataOperations,
  classIds: readonly ClassRecord['code'][],
): Promise<Coursework> {
  const classes = await Promise.all(classIds.map((classId) => readClass(data, classId)));
  const asgs = eachOnce(classes.flatMap((read) => read.asgs));
  // Work for an assignment that the reader can't see stays hidden with it.
  const assigned = new Set(asgs.map(({ id }) => id));
  const subs = eachOnce(classes.flatMap((read) => read.subs)).filter(({ assignmentId = '' }) =>
    assigned.has(assignmentId),
  );
  const handedIn = new Set(subs.map(({ id }) => id));
  const stats = classes.flatMap((read) => read.stats).filter(({ id }) => handedIn.has(id));
  return { asgs, subs, stats, grades: classes.flatMap((read) => read.grades) };
}

async function readClass(data: DataOperations, classId: ClassRecord['code']): Promise<Coursework> {
  const [asgs, subs, grades, stats] = await Promise.all([
    data.listAssignments({ classId }),
    data.listSubmissions({ classId }),
    data.listGrades({ classId }),
    // Without the aggregates the histories are read, and the figures stay exact.
    data.listSubmissionStats?.({ classId }).catch(() => []) ?? [],
  ]);
  return { asgs, subs, grades, stats };
}

const readinessMs = 12_000;
const pausesMs = [1000, 2000, 4000, 8000];

/** Waits for the provider, and tries again after a growing pause while the server is away. Null once it isn't wanted. */
export async function waitThenLoadWork<Answer>(
  data: DataOperations,
  isWanted: Still,
  ask: () => Promise<Answer>,
): Promise<Answer | null> {
  for (let failures = 0; ; failures += 1) {
    if (!data.ready()) await data.whenReady(readinessMs);
    try {
      return await ask();
    } catch (error) {
      const pause = pausesMs[failures];
      if (fields(error).code !== 'unavailable' || pause === undefined) throw error;
      await new Promise((resume) => setTimeout(resume, pause));
      if (!isWanted()) return null;
    }
  }
}

const readersAtOnce = 4;

/** Every version of these hand-ins, and how many of the histories could not be read. */
export async function readHistories(
  data: DataOperations,
  submissions: readonly Row<Submission>[],
  still: Still,
) {
  const waiting = [...submissions];
  const rows: VersionRow[] = [];
  let failures = 0;
  async function reader(): Promise<void> {
    for (let next = waiting.shift(); next && still(); next = waiting.shift()) {
      try {
        const history = await data.listSubmissionVersions(next, { all: true });
        rows.push(...(Array.isArray(history) ? history : history.rows));
      } catch {
        failures += 1;
      }
    }
  }
  await Promise.all(Array.from({ length: readersAtOnce }, reader));
  return { rows, failures };
}
