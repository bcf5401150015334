/*
 * Calls cloudProvider once, on first import, so all importers share its result.
 */
import { cloudProvider } from './provider';

export default cloudProvider();
