/** What a picker of people or classes offers, how it tells namesakes apart and what a search finds. */
export { fold as noMark } from '../../common/text';
export {
  fromClasses,
  fromEnrollSubjects,
  fromFamilySubjects,
  fromUsers,
  staffOptions,
} from './items';
export { classLabel, disambiguateLabels, personLabel, uidShort } from './labels';
export { firstRowId, pageOf, replyGate, searchItems, selectedLabel, shouldStartPage } from './search';
