import * as account from './account';
import * as child from './child';
import * as chrome from './chrome';
import * as closed from './closed';
import * as developerPages from './developer-pages';
import * as dialog from './dialog';
import * as display from './display';
import * as drawers from './drawers';
import * as familyWatch from './family-watch';
import * as footer from './footer';
import * as gate from './gate';
import * as identity from './identity';
import * as layout from './layout';
import * as lifecycle from './lifecycle';
import * as login from './login';
import * as lostRights from './lost-rights';
import * as navigation from './navigation';
import * as notices from './notices';
import * as origins from './origins';
import * as pickers from './pickers';
import * as placeholder from './placeholder';
import * as records from './records';
import * as requests from './requests';
import * as rightsWatch from './rights-watch';
import * as router from './router';
import * as sharedViews from './shared-views';
import * as staffMenu from './staff-menu';
import * as startData from './start-data';
import * as userWatch from './user-watch';

/** What every page stands in. The first ones look at the address before anything else acts on it. */
export const frame = {
  'frame/gate': gate,
  'frame/account': account,
  'frame/records': records,
  'frame/requests': requests,
  'frame/router': router,
  'frame/navigation': navigation,
  'frame/origins': origins,
  'frame/layout': layout,
  'frame/lifecycle': lifecycle,
  'frame/developer-pages': developerPages,
  'frame/identity': identity,
  'frame/start-data': startData,
  'frame/child': child,
  'frame/rights-watch': rightsWatch,
  'frame/user-watch': userWatch,
  'frame/family-watch': familyWatch,
  'frame/lost-rights': lostRights,
  'frame/display': display,
  'frame/shared-views': sharedViews,

  'frame/chrome': chrome,
  'frame/staff-menu': staffMenu,
  'frame/drawers': drawers,
  'frame/notices': notices,
  'frame/login': login,
  'frame/closed': closed,
  'frame/placeholder': placeholder,
};

/** What stands below and above the screens. */
export const frameEnd = {
  'frame/footer': footer,
  'frame/pickers': pickers,
  'frame/dialog': dialog,
};
