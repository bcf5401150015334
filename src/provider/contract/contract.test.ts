import { expectTypeOf, test } from 'vitest';
import type { PhoneRuntime } from '../../runtime/phone';
import type { DataOperations, ReassignAnswer } from './index';

// The compiler runs these cases: an expected error that no longer comes fails the type check.

test('a misspelt name or field, or a missing one, does not compile', () => {
  expectTypeOf((data: DataOperations, phone: PhoneRuntime) => [
    // @ts-expect-error: no such function
    data.callTrustedOp('staffRestor', { uid: 'gv1' }),
    // @ts-expect-error: another function's input
    data.callTrustedOp('staffRestore', { classId: 'A1' }),
    // @ts-expect-error: a write is no read
    data.callReadOp('staffRestore', { uid: 'gv1' }),
    // @ts-expect-error: misspelt fields
    data.saveGrade({ asignmentId: 1, scor: 'x' }),
    // @ts-expect-error: no class and no time
    data.sessionCreate({}),
    // @ts-expect-error: another list's filter
    data.listUsersPage({ programId: 'P01' }),
    // @ts-expect-error: the phone's runtime is as strict
    phone.write('sessionCreate', {}),
  ]).toBeFunction();
});

test('an answer has its own type, with only what every provider gives', () => {
  expectTypeOf(async (data: DataOperations) => {
    const change = { classId: 'A1', mode: 'replace', toUid: 'gv2', effectiveFrom: '2030-01-01' } as const;
    expectTypeOf(await data.callTrustedOp('classReassignStaff', change)).toEqualTypeOf<ReassignAnswer>();
    expectTypeOf((await data.adminWork('toGrade')).rows).items.toHaveProperty('studentName');
    expectTypeOf(await data.listUsersPage()).not.toHaveProperty('hasMore');
  }).toBeFunction();
});
