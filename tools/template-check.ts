import type { Features } from '../src/portal/join';
import { DCLogic } from '../src/runtime/logic';
import { bindingsOf as bindingsRead } from '../src/runtime/template';

interface PageModule {
  readonly features: Features;
  /** The names that the page's view offers when every screen shows. */
  readonly offered: () => ReadonlySet<string>;
}

/**
 * Starts the built page logic without a browser and answers the features in their order. Fails on a `{{ name }}` that
 * no feature binds, and on a state key, method or binding that two features claim.
 */
export function checkTemplates(logic: string, templateOf: (feature: string) => string): string[] {
  const { features, offered }: PageModule = new Function('DCLogic', `${logic};return Page;`)(DCLogic);
  const names = Object.keys(features);
  const bound = offered();
  const missing = names.flatMap((feature) =>
    bindingsRead(templateOf(feature))
      .filter(({ name }) => !bound.has(name))
      .map(({ name, line }) => `src/portal/${feature}.html:${line}: no feature binds {{ ${name} }}`),
  );
  if (missing.length > 0) throw new Error(missing.join('\n'));
  return names;
}
