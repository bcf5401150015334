import type { ScreenName } from '../runtime/phone-screens';

/** The screens that exist only to change something. The shell refuses them, and the build's style rules hide the ways to them. */
export const writeOnlyScreens: readonly ScreenName[] = [
  'assignmentEdit',
  'classEdit',
  'enrollment',
  'family',
  'sessionEdit',
  'materialEdit',
  'reportEdit',
  'personEdit',
  'certificateEdit',
  'content',
];

const ways = writeOnlyScreens.map((screen) => `button[data-go="${screen}"]`);

export const hidingRules = `main[data-screen] :is(form[data-editor], ${ways.join(', ')}) { display: none !important; }`;
