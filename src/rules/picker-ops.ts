export { fold as noMark } from '../common/text';
export {
  fromClasses,
  fromEnrollSubjects,
  fromFamilySubjects,
  fromUsers,
  staffOptions,
} from './picker/items';
export { classLabel, disambiguateLabels, personLabel, uidShort } from './picker/labels';
export { firstRowId, pageOf, replyGate, searchItems, selectedLabel, shouldStartPage } from './picker/search';
