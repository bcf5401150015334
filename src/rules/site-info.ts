export { DRAFT, withContact } from './site-info/centre';
export { defaultFacts, isConfirmed, mergeFacts } from './site-info/facts';
export { DEMO_FILL, live, setLive } from './site-info/live';
export { fmtVnd } from './site-info/money';
export { build, build as createSiteInfo } from './site-info/view';
