import { centre } from './centre/features';
import { classes } from './classes/features';
import { learner } from './learner/features';
import { materials } from './materials/features';
import { parent } from './parent/features';
import { people } from './people/features';
import { schedule } from './schedule/features';
import { teaching } from './teaching/features';
import { editor } from './website/editor/features';

/**
 * What only signed-in users see, evaluated when the first of them comes. Areas may call each other; the frame and the
 * website call none of them and read none of their state, for on a visitor's page there is none.
 */
export const areas = {
  ...learner,
  ...teaching,
  ...classes,
  ...schedule,
  ...people,
  ...parent,
  ...materials,
  ...centre,
  ...editor,
};
