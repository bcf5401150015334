import { finite } from '../../../src/common/number';
import { activeCount, decideSetCapacity, opFingerprint } from '../../../src/rules/enrolment';
import { nextChangeMs } from '../../../src/rules/staff';
import { admins, allowed, byId, type Callables, pageAfter, staff } from './ground/callable';
import { offline } from './ground/offline-core';

export const classes: Callables<'gvMyClasses' | 'classRosterPage' | 'setClassCapacity'> = {
  gvMyClasses: {
    roles: ['gv'],
    answer({ after, limit }, work) {
      const all = work.rows('classes');
      const held = all.filter((record) => work.holds(record));
      const size = Math.min(Math.max(Math.floor(finite(limit) ?? 100), 1), 100);
      const { rows, next } = pageAfter(held, byId, after, size);
      const { me, nowMs } = work;
      return { rows, more: next !== null, nextChangeAtMs: nextChangeMs(all, me.uid, nowMs), nowMs };
    },
  },

  classRosterPage: {
    roles: staff,
    answer: ({ classId, part, q, after }, work) =>
      offline(work.core, 'classRosterPage', work.heldClass(classId).id, part || 'current', q, after),
  },

  setClassCapacity: {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input, work) {
      const record = work.heldClass(input.classId);
      const seats = work.rows('enrollments', ({ classId }) => classId === record.id);
      const { capacity } = allowed(decideSetCapacity(record, input.capacity, activeCount(seats, record.id)));
      work.draft.patch('classes', record.id, { capacity });
      work.audit = { classId: record.id, result: String(capacity) };
      return { code: record.id, capacity };
    },
  },
};
