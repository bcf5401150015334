/** What every screen of the office has read, and how it offers people to choose from. */
import { text } from '../../../common/text';
import type { UserRow } from '../../../provider/contract';
import type { Role } from '../../../records';
import { type Choice, ownChoice } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import type { ClassesVisit } from '../editor';
import { select } from '../parts/form';

export interface OfficeVisit extends ClassesVisit {
  readonly users: readonly UserRow[];
}

export function activeAs(role: Role, users: readonly UserRow[]): readonly UserRow[] {
  return users.filter((user) => user.role === role && user.active !== false);
}

/** The record's own teacher is always among them: a save that is about something else must not take the teacher away. */
export function teacherChoices(
  offered: readonly UserRow[],
  users: readonly UserRow[],
  stored = '',
): readonly Choice[] {
  const named = ({ uid, name }: UserRow) => ownChoice(uid, name || uid);
  const choices: Choice[] = [['', 'Chưa phân công'], ...offered.map(named)];
  if (choices.some(([uid]) => uid === stored)) return choices;
  const teacher = users.find(({ uid }) => uid === stored);
  return [...choices, teacher ? named(teacher) : [stored, 'Giáo viên không còn trong danh sách']];
}

interface PersonPicker {
  readonly name: 'uid' | 'parentKey' | 'studentKey';
  readonly search: string;
  readonly label: string;
  readonly prompt: string;
  readonly people: readonly UserRow[];
  /** Shown until the first search. */
  readonly count?: string;
}

/** A choice of people with the search box by which the shell narrows it. */
export function personPicker({ name, search, label, prompt, people, count }: PersonPicker): Html {
  const prefix = name === 'uid' ? '' : 'u:';
  const choices = people.map((person) =>
    ownChoice(prefix + person.uid, `${text(person.name)} · ${text(person.email)}`),
  );
  return html`<label>${search}<input type="search" data-enrollment-search="${name}" placeholder="Nhập tên hoặc email" autocomplete="off"></label>
    ${select(label, name, [['', prompt], ...choices])}
    <small class="muted" data-enrollment-matches="${name}" aria-live="polite">${count}</small>`;
}
