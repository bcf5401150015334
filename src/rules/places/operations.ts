/*
 * Turns a write into a text of the form action:JSON. opFingerprint hands the form to bodyOf, whose
 * switch copies the named fields of that action, trimmed, in a fixed order, so a caller's own key
 * order or extra fields such as opId leave no trace.
 */
import { fields, list, type Unread } from '../../common/record';
import { text, trimmed } from '../../common/text';

export const ACTIONS: readonly string[] = ['catalogSave', 'catalogSetStatus', 'staffProfileSave'];

/**
 * Equal for two equal writes, so that a repeated one keeps its operation id. The server builds the same text: the
 * order of the keys counts.
 */
export function opFingerprint(action: unknown, data?: unknown): string {
  return `${text(action)}:${JSON.stringify(bodyOf(action, fields(data)))}`;
}

function bodyOf(action: unknown, data: Unread): Readonly<Record<string, string>> {
  const texts = (...names: string[]) => Object.fromEntries(names.map((name) => [name, trimmed(data[name])]));
  switch (action) {
    case 'catalogSave':
      return {
        ...texts('kind', 'id', 'code', 'name', 'address', 'campusId', 'capacity'),
        legacyNames: joined(data.legacyNames, '\n'),
      };
    case 'catalogSetStatus':
      return texts('kind', 'id', 'status');
    case 'staffProfileSave':
      return {
        ...texts('uid', 'staffCode', 'title', 'note'),
        programs: joined(data.programs, ','),
        availability: JSON.stringify(list(data.availability).map(windowTexts)),
      };
    default:
      // The data plays no part here: 'other' gives {"_unknown":"other"}.
      return { _unknown: trimmed(action) };
  }
}

function windowTexts(window: unknown): string[] {
  const { from, to, days, start, end } = fields(window);
  // Positions stand in for names here, so a window without dates still opens with two empty texts:
  // ["","","1,3","18:00","20:00"].
  return [trimmed(from), trimmed(to), joined(days, ','), trimmed(start), trimmed(end)];
}

function joined(value: unknown, separator: string): string {
  return Array.isArray(value) ? value.map(trimmed).join(separator) : trimmed(value);
}
