import * as certificates from './certificates';
import * as openClass from './open-class';
import * as standIns from './stand-ins';

/** A learner's own pages: home, courses, lessons, progress and certificates. */
export const learner = {
  'learner/open-class': openClass,
  'learner/certificates': certificates,
  'learner/stand-ins': standIns,
};
