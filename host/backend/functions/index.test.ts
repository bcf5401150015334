import { describe, expect, it } from 'vitest';
import { ALLOWED, type CallableName } from '../../../src/rules/access/trusted-calls';
import { cloudCentre, refusalOf, turnClock } from '../../../test/fixtures/cloud-centre';

const callers = { admin: 'demo-admin', gv: 'demo-gv', hv: 'demo-hv-a', ph: 'demo-ph' };

/** Every other callable is the administrator's alone. */
const opened: Partial<Record<CallableName, string>> = {
  gvMyClasses: 'gv',
  classRosterPage: 'admin gv',
  classWorkStats: 'admin gv',
  gvProgramMaterials: 'admin gv',
  staffCatalog: 'admin gv',
  staffCatalogAux: 'admin gv',
  sessionStandardRead: 'admin gv',
  subSessionContext: 'gv',
  subSessionRecord: 'gv',
  certList: 'admin gv hv ph',
  learnerCatalog: 'admin gv hv ph',
  learnerMaterialList: 'admin gv hv ph',
  learnerMaterialLink: 'admin gv hv ph',
  learnerAssignmentList: 'admin gv hv ph',
  learnerAssignmentGet: 'admin gv hv ph',
};

const aboutWay = { classId: 'WAY-01', programId: 'P16', part: 'sessionMap', sessionId: 'way01s15' };

describe('who may call', () => {
  it('lets each role through to its own callables only', async () => {
    const { as } = cloudCentre();
    const found: Record<string, string> = {};
    for (const name of ALLOWED) {
      const roles: string[] = [];
      for (const [role, uid] of Object.entries(callers)) {
        if ((await refusalOf(as(uid)(name, aboutWay))).code !== 'permission-denied') roles.push(role);
      }
      found[name] = roles.join(' ');
    }
    expect(found).toEqual(Object.fromEntries(ALLOWED.map((name) => [name, opened[name] ?? 'admin'])));
  });

  it.each([
    ['nobody', null, 'unauthenticated'],
    ['an account without a role', 'newcomer', 'permission-denied'],
    ['a locked administrator', 'demo-admin', 'permission-denied'],
    ['a stopped teacher', 'demo-gv', 'permission-denied'],
    ["another class's teacher", 'gv-1', 'permission-denied'],
    ["another class's learner", 'hv-11', 'permission-denied'],
    ['a learner who has left', 'hv-01', 'permission-denied'],
    ['a parent whose link has ended', 'ph-04', 'permission-denied'],
  ])('tells %s nothing of a class', async (_, uid, code) => {
    const { as, patch } = cloudCentre();
    patch('users/demo-admin', { authDisabled: true });
    patch('users/demo-gv', { active: false });
    patch('enrollments/WAY-01_hv-01', { status: 'withdrawn' });
    patch('familyLinks/ph-04_hv-05', { status: 'ended' });
    for (const name of ALLOWED.filter((name) => name !== 'gvMyClasses')) {
      const refusal = await refusalOf(as(uid)(name, { ...aboutWay, studentUid: 'demo-hv-a' }));
      expect([name, refusal.code]).toEqual([name, code]);
    }
  });

  it('gives a teacher a class from the first minute of the term', async () => {
    const teacher = cloudCentre().as('gv-5');
    const classIds = async () => (await teacher('gvMyClasses')).rows.map(({ id }) => id);
    const { nextChangeAtMs } = await teacher('gvMyClasses');
    turnClock(6, '23:59');
    expect(await classIds()).toEqual(['B2-01']);
    await expect(teacher('classRosterPage', { classId: 'B5-02' })).rejects.toThrow('không có quyền');
    turnClock(7, '00:00');
    expect(nextChangeAtMs).toBe(Date.now());
    expect(await classIds()).toEqual(['B2-01', 'B5-02']);
    expect((await teacher('classRosterPage', { classId: 'B5-02' })).active).toBe(6);
  });

  it('answers nonsense with a refusal or a result, never with a fault', async () => {
    const { as } = cloudCentre();
    const names =
      'classId uid toUid id sessionId certId linkId peopleId keys ids items email cursor after from'.split(
        ' ',
      );
    for (const value of [
      undefined,
      null,
      7,
      [null],
      { a: 1 },
      '__proto__',
      'WAY-01/sessionPlans/P16_demo_15',
    ]) {
      const input = Object.fromEntries(names.map((name) => [name, value]));
      for (const name of ALLOWED) {
        const { code } = await refusalOf(as(name.startsWith('gv') ? 'demo-gv' : 'demo-admin')(name, input));
        expect(`${name} ${code}`).toMatch(
          / (none|invalid-argument|not-found|failed-precondition|permission-denied)$/,
        );
      }
    }
  });
});

describe('a write', () => {
  const person = { opId: 'r_1', kind: 'hv', name: 'Đỗ An' };

  it('is kept once with one entry in the change log, however often it is sent', async () => {
    const { admin, documents, changes } = cloudCentre();
    const paths = changes();
    const [first, second] = await Promise.all([admin('peopleUpsert', person), admin('peopleUpsert', person)]);
    expect(second).toEqual({ ...first, idempotent: true });
    expect(paths.map((path) => path.split('/')[0])).toEqual(['people', 'auditLog', '_operations']);
    expect(documents.get(String(paths[0]))).toMatchObject({ nameNoMark: 'do an', authUid: '' });
    expect(documents.get(String(paths[1]))).toMatchObject({ action: 'peopleUpsert', byUid: 'demo-admin' });
  });

  it('refuses a used id with other content or from another caller, and lets a refused write keep its id', async () => {
    const { admin, as, patch } = cloudCentre();
    patch('users/gv-1', { role: 'admin' });
    await expect(admin('peopleUpsert', { ...person, phone: '12' })).rejects.toThrow(
      'Số điện thoại không hợp lệ',
    );
    await admin('peopleUpsert', person);
    expect((await refusalOf(as('gv-1')('peopleUpsert', person))).code).toBe('already-exists');
    expect((await refusalOf(admin('peopleUpsert', { ...person, name: 'Lê Ba' }))).code).toBe(
      'already-exists',
    );
    expect((await refusalOf(admin('authLock', { opId: 'r_1', uid: 'gv-1' }))).code).toBe('already-exists');
    expect((await refusalOf(admin('authLock', { opId: 'a/b', uid: 'gv-1' }))).code).toBe('invalid-argument');
  });

  it('leaves nothing behind when the disk fails, and can be sent again', async () => {
    const { admin, documents } = cloudCentre();
    const input = { opId: 'e1', classId: 'WAY-01', personId: 'cm-hv-005' };
    documents.keep = () => {
      throw new Error('No space left');
    };
    await expect(admin('enrollStudent', input)).rejects.toThrow('No space left');
    expect(documents.get('aggClassSeats/WAY-01')?.active).toBe(12);
    documents.keep = () => {};
    expect(await admin('enrollStudent', input)).toEqual({
      ok: true,
      id: 'p_cm-hv-005_WAY-01',
      status: 'active',
    });
  });
});
