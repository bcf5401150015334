import { showsProvisionalFacts } from '../../../settings';
import { build, type FactsView, type ViewOptions } from './view';

/** While on, provisional campuses and prices are shown though nobody confirmed them. All other claims stay gated. */
export const DEMO_FILL = showsProvisionalFacts;

let current = build(null, null, { demoFill: DEMO_FILL });

/** The same object until the next `setLive`: the pages compare it by identity. */
export function live(): FactsView {
  return current;
}

export function setLive(over?: unknown, contactVals?: unknown, options?: ViewOptions | null): FactsView {
  const saysFill = !!options && Object.hasOwn(options, 'demoFill');
  current = build(over, contactVals, { demoFill: saysFill ? options.demoFill : DEMO_FILL });
  return current;
}
