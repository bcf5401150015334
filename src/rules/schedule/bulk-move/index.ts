/** Moving many upcoming sessions of one class in one batch: what is asked, in which order, and under which ids. */
export { hhmm } from '../../../common/clock';
export { addDays, inputSig, MAX_SHIFT, targetOf, toMin, validateOpts } from './options';
export { analyze, hardKinds } from './order';
export { expectDiff, expectOf, rowOpId } from './write';

/** The most sessions in one batch. */
export const MAX_ROWS = 60;
/** Sessions on one page of the server's list. */
export const LIST_PAGE = 30;
