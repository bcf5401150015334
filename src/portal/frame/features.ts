import * as saving from '../kit/saving';
import * as chrome from './chrome/chrome';
import * as drawers from './chrome/drawers';
import * as footer from './chrome/footer';
import * as layout from './chrome/layout';
import * as notices from './chrome/notices';
import * as staffMenu from './chrome/staff-menu';
import * as staffRow from './chrome/staff-row';
import * as dialog from './dialog/dialog';
import * as display from './display';
import * as firstPaint from './first-paint';
import * as account from './identity/account';
import * as closed from './identity/closed';
import * as gate from './identity/gate';
import * as identity from './identity/identity';
import * as login from './identity/login';
import * as startData from './identity/start-data';
import * as userWatch from './identity/user-watch';
import * as lifecycle from './lifecycle';
import * as records from './records';
import * as requests from './requests';
import * as child from './rights/child';
import * as classesInView from './rights/classes-in-view';
import * as familyWatch from './rights/family-watch';
import * as lostRights from './rights/lost-rights';
import * as rightsWatch from './rights/rights-watch';
import * as browserBack from './routing/browser-back';
import * as developerPages from './routing/developer-pages';
import * as leaving from './routing/leaving';
import * as lostFocus from './routing/lost-focus';
import * as navigation from './routing/navigation';
import * as origins from './routing/origins';
import * as pageFocus from './routing/page-focus';
import * as router from './routing/router';

/** What every page stands in. The first ones look at the address before anything else acts on it. */
export const frame = {
  'frame/identity/gate': gate,
  'frame/identity/account': account,
  'frame/records': records,
  'frame/requests': requests,
  'kit/saving': saving,
  'frame/routing/router': router,
  'frame/routing/navigation': navigation,
  'frame/routing/origins': origins,
  'frame/routing/browser-back': browserBack,
  'frame/routing/page-focus': pageFocus,
  'frame/routing/lost-focus': lostFocus,
  'frame/chrome/layout': layout,
  'frame/lifecycle': lifecycle,
  'frame/routing/developer-pages': developerPages,
  'frame/identity/identity': identity,
  'frame/identity/start-data': startData,
  'frame/rights/child': child,
  'frame/rights/classes-in-view': classesInView,
  'frame/rights/rights-watch': rightsWatch,
  'frame/identity/user-watch': userWatch,
  'frame/rights/family-watch': familyWatch,
  'frame/rights/lost-rights': lostRights,
  'frame/display': display,
  'frame/first-paint': firstPaint,

  'frame/chrome/chrome': chrome,
  'frame/chrome/staff-menu': staffMenu,
  'frame/chrome/staff-row': staffRow,
  'frame/chrome/drawers': drawers,
  'frame/chrome/notices': notices,
  'frame/identity/login': login,
  'frame/identity/closed': closed,
};

/** What stands below and above the screens. */
export const frameEnd = {
  'frame/chrome/footer': footer,
  'frame/routing/leaving': leaving,
  'frame/dialog/dialog': dialog,
};
