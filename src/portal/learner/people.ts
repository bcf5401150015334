import type { Stage } from '../kit/stage';

const drawings: Readonly<Record<Stage, string>> = {
  kindergarten: 'child-girl',
  adventure: 'child-boy',
  discovery: 'teen-girl',
  ielts: 'learner-ielts',
};

/** The drawing of a learner of that age. */
export const personOf = (stage: Stage = 'ielts'): string => `./assets/images/people/${drawings[stage]}.svg`;
