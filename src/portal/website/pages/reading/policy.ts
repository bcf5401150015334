import { entryOf } from '../../../../common/record';
import type { Pages, Portal } from '../../../portal';

export const state = { policy: 'privacy' };

export const pages: Pages = ['policy'];

export function bindings(page: Portal) {
  const { POLICIES } = page.siteView();
  const policy = entryOf(POLICIES, page.state.policy) ?? POLICIES.privacy;
  return {
    policy,
    policySections: policy?.sections.map((section, place) => {
      const no = String(place + 1).padStart(2, '0');
      const id = `muc-${no}`;
      return { ...section, no, key: id, anchor: `#${id}` };
    }),
  };
}
