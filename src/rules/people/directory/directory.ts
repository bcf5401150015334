import { filled, type Loose, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { Enrollment, FamilyLink, Person } from '../../../records';
import type { AnyClass } from './classes';
import { childFinder, type ParentChildren, parentRows } from './family';
import { type LearnerClasses, learnerClasses, learnerClassFinder, studentRows } from './learners';
import { type Account, type PersonRow, sortedByName } from './people';

type PersonRecord = Loose<Person> & { readonly updatedAt?: unknown };

/** A learner or a parent, with or without an account. */
export interface DirectoryRow extends PersonRow, Partial<LearnerClasses>, Partial<ParentChildren> {
  readonly rowId: string;
  readonly peopleId: Person['id'] | '';
  readonly code?: string;
  readonly hasAccount: boolean;
  readonly kind: 'hv' | 'ph';
  readonly role: 'hv' | 'ph' | '';
  readonly accountLabel: string;
  readonly archived: boolean;
  readonly source: 'user' | 'people';
}

/** All learners or all parents: the accounts, and the people records whose account is not among them. */
export function directoryRows(
  kind: unknown,
  accounts: Rows<Account>,
  peopleRecords: Rows<PersonRecord>,
  enrolments: Rows<Loose<Enrollment>>,
  classes: Rows<AnyClass>,
  links: Rows<Loose<FamilyLink>>,
): DirectoryRow[] {
  const isParent = kind === 'ph';
  const rows = isParent ? parentRows(accounts, links) : studentRows(accounts, enrolments, classes);
  const listed = new Set(rows.map((row) => row.uid));
  const records = filled(peopleRecords).filter(
    (record) =>
      record.kind === (isParent ? 'ph' : 'hv') && !(record.authUid && listed.has(text(record.authUid))),
  );
  const childrenOf = childFinder(isParent ? links : [], accounts);
  const classesOf = learnerClassFinder(isParent ? [] : enrolments, classes);
  return sortedByName([
    ...rows.map((row) => accountRow(row, isParent ? 'ph' : 'hv')),
    ...records.map((record) => ({
      ...recordRow(record, isParent ? 'ph' : 'hv'),
      ...learnerClasses(classesOf(text(record.id))),
      ...childrenOf(text(record.id)),
    })),
  ]);
}

function accountRow(row: PersonRow, kind: 'hv' | 'ph'): DirectoryRow {
  return {
    ...row,
    rowId: `u:${row.uid}`,
    peopleId: '',
    hasAccount: true,
    kind,
    role: kind,
    accountLabel: kind === 'ph' ? 'Tài khoản phụ huynh' : 'Tài khoản học viên',
    archived: false,
    source: 'user',
  };
}

function recordRow(record: PersonRecord, kind: 'hv' | 'ph'): DirectoryRow {
  const id = text(record.id);
  const archived = Boolean(record.archived);
  return {
    rowId: `p:${id}`,
    uid: '',
    peopleId: id,
    code: id,
    name: text(record.name),
    email: '',
    phone: text(record.phone),
    updatedAt: record.updatedAt ?? null,
    hasAccount: false,
    kind,
    role: '',
    accountLabel: 'Chưa có tài khoản',
    archived,
    activeState: archived ? 'archived' : 'unlinked',
    activeLabel: archived ? 'Đã lưu trữ' : 'Chưa có tài khoản',
    source: 'people',
  };
}
