/** People records, and the links between parents and learners. */
import type { Unread } from '../../../src/common/record';
import { text, trimmed } from '../../../src/common/text';
import type { FamilyLinkAnswer } from '../../../src/provider/contract';
import type { FamilyLink } from '../../../src/records';
import { opFingerprint } from '../../../src/rules/enrolment';
import { checkLink, linkBody, type PersonKey, type Profile } from '../../../src/rules/family-links';
import { buildCreateData, buildUpdateData, KINDS } from '../../../src/rules/people';
import { malformed } from '../refusal';
import { admins, allowed, type Callables, type Fingerprint, missing, refused } from './ground/callable';
import type { Work } from './ground/work';

/**
 * The name comes first, so approving and revoking the same link differ. Trimming makes `" a "` and
 * `"a"` equal, and the JSON array keeps neighbouring values from running together.
 */
const linkFingerprint: Fingerprint = (name, { parentKey, studentKey, linkId }) =>
  JSON.stringify([name, parentKey, studentKey, linkId].map(trimmed));

const linkWrite = (answer: (input: Unread, work: Work) => FamilyLinkAnswer) => ({
  roles: admins,
  fingerprint: linkFingerprint,
  answer,
});

export const people: Callables<
  'peopleUpsert' | 'familyLinkCreate' | 'familyLinkPropose' | 'familyLinkApprove' | 'familyLinkRevoke'
> = {
  peopleUpsert: {
    roles: admins,
    fingerprint: opFingerprint,
    // `opId` and `peopleId` are split off so that neither lands in the form handed to the rules.
    answer({ opId, peopleId: given, ...form }, work) {
      // A blank or missing id means a new person. An id that is given must exist already, so a
      // mistyped one cannot create a record.
      const peopleId = trimmed(given) || work.newId();
      const isNew = !trimmed(given);
      if (!isNew && !work.row('people', peopleId)) throw missing('Không tìm thấy hồ sơ.');
      // An unknown kind is replaced by one that the rule refuses, so that the refusal has the rule's words.
      const kind = KINDS.find((known) => known === form.kind) ?? 'staff';
      const data = isNew
        ? buildCreateData({ ...form, kind }, work.me.uid)
        : buildUpdateData(form, work.me.uid);
      work.draft.patch('people', peopleId, data);
      work.audit = { result: peopleId };
      return { peopleId, mode: isNew ? 'create' : 'update', name: work.row('people', peopleId)?.name };
    },
  },

  familyLinkCreate: linkWrite((input, work) => setStatus(work, pairOf(work, input), 'active')),

  familyLinkPropose: linkWrite((input, work) => {
    // This depends on `pairOf` giving the same id for the same two people; otherwise the earlier
    // approval would not be found.
    const pair = pairOf(work, input);
    // A proposal never takes back an approval.
    return setStatus(
      work,
      pair,
      work.row('familyLinks', pair.id)?.status === 'active' ? 'active' : 'pending',
    );
  }),

  familyLinkApprove: linkWrite((input, work) => {
    // Only the boolean `true` counts; the string `"true"` or the number 1 is refused.
    if (input.verified !== true) throw malformed('Xác minh quan hệ gia đình trước khi duyệt.');
    const pair = pairOf(work, input);
    // A link that was never made is treated like an ended one: both need a new proposal first. A
    // pending link becomes active, and an active one is answered with `already`.
    const status = work.row('familyLinks', pair.id)?.status ?? 'ended';
    if (status === 'ended') throw refused('Tạo đề xuất chờ xác minh trước khi duyệt.');
    return setStatus(work, pair, 'active');
  }),

  familyLinkRevoke: linkWrite(({ linkId }, work) => {
    // Works from the stored link and does not call `pairOf`, so a link can still be ended when its
    // people would no longer pass `checkLink`.
    const link = work.row('familyLinks', linkId);
    if (!link) throw missing('Liên kết không còn tồn tại.');
    const { id, kind, parentUid, studentUid } = link;
    return setStatus(work, { id, kind, parentUid, studentUid }, 'ended');
  }),
};

function pairOf(work: Work, { parentKey, studentKey }: Unread): FamilyLink {
  const profile = ({ kind, id }: PersonKey): Profile | null => {
    // A key of kind `u` is looked up among the accounts, any other among the people records. An
    // account without an `active` field counts as active, since only an explicit false switches it
    // off.
    const [account, person] = kind === 'u' ? [work.row('users', id)] : [null, work.row('people', id)];
    if (account) return { found: true, kind: account.role, active: account.active !== false };
    return person ? { found: true, kind: person.kind, archived: person.archived } : null;
  };
  const { id, parent, student } = allowed(checkLink(parentKey, studentKey, profile));
  return { id, ...linkBody(parent, student) };
}

function setStatus(
  work: Work,
  { id, ...pair }: Partial<FamilyLink> & Pick<FamilyLink, 'id'>,
  status: FamilyLink['status'],
): FamilyLinkAnswer {
  const stored = work.row('familyLinks', id);
  const answer = { id, kind: pair.kind, status, already: stored?.status === status };
  // Repeating a status writes nothing, so neither the history nor the audit grows. Propose,
  // approve, approve leaves two entries: pending and active.
  if (answer.already) return answer;
  const byUid = work.me.uid;
  // Builds a new array, which leaves the stored row's history untouched until the patch is
  // drafted.
  const history = [...(stored?.history ?? []), { status, atMs: work.nowMs, byUid }];
  work.draft.patch('familyLinks', id, { ...pair, status, byUid, history });
  work.audit = { linkId: id, uid: text(pair.parentUid), studentUid: text(pair.studentUid), status };
  return answer;
}
