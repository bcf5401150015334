/**
 * What every provider offers and every page may count on. `provider.ts` is the object, `operations.ts` its data
 * operations, `callables.ts` the server's functions; each other file holds one subject's inputs and answers.
 */
export type * from './accounts';
export type * from './bulk-move';
export type * from './callables';
export type * from './centre';
export type * from './certificates';
export type * from './clashes';
export type * from './class-report';
export type * from './classes';
export type * from './coursework';
export type * from './curriculum';
export type * from './enrolment';
export type * from './errors';
export type * from './family';
export type * from './files';
export type * from './materials';
export type * from './operations';
export type * from './people';
export type * from './places';
export type * from './progress';
export type * from './provider';
export type * from './schedule';
export type * from './session-records';
export type * from './shapes';
export type * from './staff';
export type * from './website';
