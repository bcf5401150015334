import { levelOfProgram } from '../../common/centre/levels';
import { entryOf } from '../../common/record';
import type { ProgramId } from '../../records';

export type Stage = 'kindergarten' | 'adventure' | 'discovery' | 'ielts';

/** The `data-stage` that gives a notebook its programme's colours. An unknown programme is navy, as the last stage is. */
export function stageOf(programId: ProgramId | undefined): Stage {
  const level = entryOf(levelOfProgram, programId) ?? '';
  if (/^K[A-C]$/.test(level)) return 'kindergarten';
  if (/^A\d$/.test(level)) return 'adventure';
  return /^B\d$/.test(level) ? 'discovery' : 'ielts';
}
