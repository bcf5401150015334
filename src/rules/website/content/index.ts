/** What the website's editor may store, and how published records change the built-in pages. */
export { builtins } from './builtins';
export { checkData, clean, imageOk } from './check';
export { CONTACT, checkContact, contactFor, FACTS, factsFor } from './facts';
export { apply } from './merge';
export { adminRows } from './rows';
export { blocks, lines, paras, pipes, rvkDemo } from './text-forms';
export { docId, ORDER, STATUS, statusLabel, TYPES } from './types';
