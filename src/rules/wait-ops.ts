export { certainSessionNo, decorate, displayName } from './waiting/item';
export {
  allowedProgramIds,
  countFor,
  globalUniqueCount,
  itemsFor,
  pageOf,
  sumProgramCounts,
} from './waiting/queue';
export { REASON_OPTS, reasonLabel } from './waiting/reasons';
