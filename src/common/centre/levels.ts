import type { ProgramId } from '../../records';

/** The level code of each programme, as it stands in class names and in the curriculum. */
export const levelOfProgram: Readonly<Record<ProgramId, string>> = {
  P01: 'KA',
  P02: 'KB',
  P03: 'KC',
  P04: 'A1',
  P05: 'A2',
  P06: 'A3',
  P07: 'A4',
  P08: 'B1',
  P09: 'B2',
  P10: 'B3',
  P11: 'B4',
  P12: 'B5',
  P13: 'B6',
  P14: 'PREA',
  P15: 'PREB',
  P16: 'WAY',
  P17: 'THRE',
  P18: 'VANT',
  P19: 'ADV',
};

/** The programme of a level code; empty when no programme has it. */
export function programOfLevel(level: unknown): ProgramId {
  return Object.keys(levelOfProgram).find((id) => levelOfProgram[id] === level) ?? '';
}
