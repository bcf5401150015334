/** The programmes that the centre teaches. */
import type { Program } from '../../records';

interface ProgramEntry extends Program {
  /** The number of sessions that the programme declares, null when it declares none. */
  readonly sessions: number | null;
}

/** The names stand exactly as the centre's records hold them, uneven spacing and capitals included. */
const programs: readonly ProgramEntry[] = [
  { id: 'P01', name: 'Kindergarten A - 72 buổi', sessions: 72 },
  { id: 'P02', name: 'Kindergarten B - 72 buổi', sessions: 72 },
  { id: 'P03', name: 'Kindergarten C - 72 buổi', sessions: 72 },
  { id: 'P04', name: 'A1 - 48 buổi', sessions: 48 },
  { id: 'P05', name: 'A2-  48 Buổi', sessions: 48 },
  { id: 'P06', name: 'A3 - 48 Buổi', sessions: 48 },
  { id: 'P07', name: 'A4 - 48 Buổi', sessions: 48 },
  { id: 'P08', name: 'B1 - 48 Buổi', sessions: 48 },
  { id: 'P09', name: 'B2 - 48 Buổi', sessions: 48 },
  { id: 'P10', name: 'B3 - 48 buổi', sessions: 48 },
  { id: 'P11', name: 'B4 - 48 buổi', sessions: 48 },
  { id: 'P12', name: 'B5 - 48 buổi', sessions: 48 },
  { id: 'P13', name: 'B6 - 48 buổi', sessions: 48 },
  { id: 'P14', name: 'IELTS Pre-A', sessions: null },
  { id: 'P15', name: 'IELTS Pre-B', sessions: null },
  { id: 'P16', name: 'IELTS WAYSTAGE 4.5', sessions: null },
  { id: 'P17', name: 'IELTS THRESHOLD 5.0', sessions: null },
  { id: 'P18', name: 'IELTS VANTAGE 5.5', sessions: null },
  { id: 'P19', name: 'IELTS ADVANCED 6.5+', sessions: null },
];

export default programs;
