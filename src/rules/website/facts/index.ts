/** What the website may claim of the centre: contacts, campuses and prices, each only once it is confirmed. */
export { DRAFT, withContact } from './centre';
export { defaultFacts, isConfirmed, mergeFacts } from './facts';
export { DEMO_FILL, live, setLive } from './live';
export { fmtVnd } from './money';
export { build, build as createSiteInfo } from './view';
