/*
 * Lists staff accounts with their profiles and saves one profile at a time. The account decides
 * who counts as staff, and the profile is a separate record under the same uid that may not exist
 * yet. Search and the check for a code already in use both compare normalised keys, not the text
 * as typed.
 */
import { isStaffRole } from '../../../src/common/centre/staff-role';
import { trimmed } from '../../../src/common/text';
import programs from '../../../src/rules/curriculum/programs';
import { codeKey, opFingerprint, textKey, validateStaff } from '../../../src/rules/places';
import { admins, allowed, type Callables, missing, pageAfter, refused } from './ground/callable';

const PAGE = 20;

export const staffProfiles: Callables<'staffDirectory' | 'staffProfileSave'> = {
  staffDirectory: {
    roles: admins,
    answer({ q, title, program, status, after }, work) {
      const wanted = textKey(q);
      const found = work
        .rows('users', ({ role }) => isStaffRole(role))
        .flatMap(({ uid, name, email, role, active = true }) => {
          const stored = work.row('staffProfiles', uid);
          const { staffCode = '', programs = [], availability = [] } = stored ?? {};
          // An empty search key passes everyone, since every name starts with it. Someone without
          // a profile fails any title or programme filter, and any status but `active` picks the
          // inactive.
          const passes =
            (textKey(name).startsWith(wanted) ||
              textKey(email) === wanted ||
              stored?.codeKey === codeKey(q)) &&
            (!textKey(title) || stored?.titleKey === textKey(title)) &&
            (!program || programs.includes(trimmed(program))) &&
            (!status || active === (status === 'active'));
          const profile = stored && { staffCode, title: stored.title ?? '', programs, availability };
          return passes ? { uid, name, email, role, active, profile } : [];
        });
      // The uid keeps two people of the same name apart in the paging key.
      return pageAfter(found, ({ name, uid }) => `${textKey(name)} ${uid}`, after, PAGE);
    },
  },

  staffProfileSave: {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input, work) {
      const uid = trimmed(input.uid);
      if (!isStaffRole(work.row('users', uid)?.role)) throw missing('Không tìm thấy tài khoản nhân sự.');
      const known = programs.map(({ id }) => id);
      const { value } = allowed(validateStaff(input, known));
      // Skipping the person's own row lets them be saved again with an unchanged code.
      const [other] = work.rows('staffProfiles', (row, id) => id !== uid && row.codeKey === value.codeKey);
      if (other) throw refused(`Mã nhân sự ${value.staffCode} đã dùng cho ${work.nameOf(other.id)}.`);
      work.draft.patch('staffProfiles', uid, value);
      work.audit = { uid, result: value.staffCode };
      return { ok: true };
    },
  },
};
