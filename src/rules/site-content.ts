export { builtins } from './site-content/builtins';
export { checkData, clean, imageOk } from './site-content/check';
export { CONTACT, checkContact, contactFor, FACTS, factsFor } from './site-content/facts';
export { apply } from './site-content/merge';
export { adminRows } from './site-content/rows';
export { blocks, lines, paras, pipes, rvkDemo } from './site-content/text-forms';
export { docId, ORDER, STATUS, statusLabel, TYPES } from './site-content/types';
