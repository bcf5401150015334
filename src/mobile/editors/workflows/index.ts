/** `QuiloMobileWorkflows`: the door to every editor screen, and the engine behind their forms. */
import { workflows } from './editors';

export const { render, install } = workflows();
