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
