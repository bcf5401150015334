import * as dialogs from './dialogs';
import * as directory from './directory';
import * as standIns from './stand-ins';

/** Staff, learners, parents and their links; roles, campuses and rooms. */
export const people = {
  'people/directory': directory,
  'people/dialogs': dialogs,
  'people/stand-ins': standIns,
};
