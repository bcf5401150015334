/*
 * Builds the single `functions` object through which this backend is entered. The handler maps of
 * the domain modules are spread into one table keyed by callable name. `call` looks a name up in
 * that table and passes the handler on to `run`, `file` goes straight to one of two file handlers,
 * and `derive` is handed through as it is.
 */
import '../../../demo/edition';
import { entryOf } from '../../../src/common/record';
import type { CallableName } from '../../../src/rules/access/trusted-calls';
import type { Functions } from '../services';
import { accounts } from './accounts';
import { centre } from './centre';
import { certificateFile, certificates } from './certificates';
import { classes } from './classes';
import { coursework, learnerWorkFile } from './coursework';
import { curriculum } from './curriculum';
import { derive } from './derive';
import { enrolment } from './enrolment';
import { type Callable, type Callables, missing } from './ground/callable';
import { run } from './ground/run';
import { Work } from './ground/work';
import { materials } from './materials';
import { people } from './people';
import { places } from './places';
import { bulkMove } from './schedule/bulk-move';
import { schedule } from './schedule/schedule';
import { substitutes } from './schedule/substitutes';
import { teacherChanges } from './schedule/teacher-changes';
import { staffProfiles } from './staff-profiles';

const callables: Callables<CallableName> = {
  ...accounts,
  ...bulkMove,
  ...centre,
  ...certificates,
  ...classes,
  ...coursework,
  ...curriculum,
  ...enrolment,
  ...materials,
  ...people,
  ...places,
  ...schedule,
  ...staffProfiles,
  ...substitutes,
  ...teacherChanges,
};

const fileFunctions = { learnerWorkFile, certificateFile };

export const functions: Functions = {
  async call(name, input, call) {
    // The name is looked up at run time, so one without an entry ends in a `missing` error before
    // `run` is reached.
    const callable = entryOf<Callable<unknown>>(callables, name);
    if (!callable) throw missing(`No function is named ${name}.`);
    return run(name, callable, input, call);
  },
  // File requests do not pass through `run`, so their `Work` is made here, a new one for each
  // request.
  file: (name, request, call) => fileFunctions[name](request, new Work(call)),
  derive,
};
