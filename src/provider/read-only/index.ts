/** `QuiloOperationalProvider`: makes of the cloud provider one that can only read. */
import { install } from './install';
import {
  READ_CALLABLES,
  READ_METHODS,
  READ_ONLY_MESSAGE,
  REFERENCE_KEY_CALLABLES,
  REFERENCE_KEY_MESSAGE,
  SUBSTITUTE_CLASS_READ_MESSAGE,
  SUBSTITUTE_READ_MESSAGE,
} from './policy';

/**
 * Frozen, so no script can swap `install` or a message. The lists are the same arrays that the
 * gateway and the guarded data check names against.
 */
export default Object.freeze({
  install,
  readMethods: READ_METHODS,
  readCallableNames: READ_CALLABLES,
  referenceKeyCallableNames: REFERENCE_KEY_CALLABLES,
  readOnlyMessage: READ_ONLY_MESSAGE,
  substituteReadMessage: SUBSTITUTE_READ_MESSAGE,
  substituteClassReadMessage: SUBSTITUTE_CLASS_READ_MESSAGE,
  referenceKeyMessage: REFERENCE_KEY_MESSAGE,
});
