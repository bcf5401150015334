/** The files that the curriculum names and the store still lacks: why each one waits, and who sees it. */
export { certainSessionNo, decorate, displayName } from './item';
export {
  allowedProgramIds,
  countFor,
  globalUniqueCount,
  itemsFor,
  pageOf,
  sumProgramCounts,
} from './queue';
export { REASON_OPTS, reasonLabel } from './reasons';
