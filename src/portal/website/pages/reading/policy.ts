import { entryOf } from '../../../../common/record';
import { twoDigits } from '../../../../common/words';
import type { Pages, Portal } from '../../../portal';

export const state = { policy: 'privacy' };

export const pages: Pages = ['policy'];

export function bindings(page: Portal) {
  const { POLICIES } = page.siteView();
  const policy = entryOf(POLICIES, page.state.policy) ?? POLICIES.privacy;
  return {
    policy,
    policySections: policy?.sections.map((section, place) => {
      const no = twoDigits(place + 1);
      const id = `muc-${no}`;
      return { ...section, no, key: id, anchor: `#${id}` };
    }),
  };
}
