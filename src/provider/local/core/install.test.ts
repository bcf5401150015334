import { beforeAll, describe, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import {
  fixtureCore,
  type MemoryEnvironment,
  memoryEnvironment,
} from '../../../../test/fixtures/local-provider';
import { phoneCentre } from '../../../../test/fixtures/phone-provider';
import { offlineProvider } from '../provider';

beforeAll(() => loadScripts('cert-ops', 'materials', 'assign-ops', 'schedule-ops'));

const editions = {
  portal(environment: MemoryEnvironment) {
    const core = fixtureCore(undefined, environment);
    return { core, provider: offlineProvider(core) };
  },
  phone: phoneCentre,
};

describe.each(Object.entries(editions))('the %s', (_, open) => {
  async function tab(uid: string, device = memoryEnvironment()) {
    const { core, provider } = open(device);
    await provider.signIn(`${uid}@quilo.example`, provider.seedPassword);
    return { core, data: provider.data, device };
  }

  test.each(['demo-admin', 'demo-gv', 'demo-hv-a', 'demo-ph'])(
    'no operation breaks or stores anything when %s gives it nothing',
    async (uid) => {
      const { core, data } = await tab(uid);
      // A watcher is given the function to call, never a payload.
      const names = Object.keys(core.operations).filter((name) => !name.startsWith('watch'));
      const faults: string[] = [];
      for (const name of names) {
        for (const nothing of [null, undefined]) {
          const before = core.store.text();
          try {
            await Reflect.get(data, name)(nothing, nothing, nothing, nothing);
          } catch (error) {
            if (error instanceof TypeError) faults.push(`${name}(${nothing}): ${error.message}`);
          }
          if (core.store.text() !== before) faults.push(`${name}(${nothing}) stored something`);
        }
      }
      expect(names.length).toBeGreaterThan(120);
      expect(faults).toEqual([]);
    },
  );

  const work = (text: string) => ({ assignmentId: 'a-letter', classId: 'WAY-01', text });
  const handIn = 'a-letter_demo-hv-a';

  test("an older tab's write keeps what another has stored", async () => {
    const parent = await tab('demo-ph');
    const learner = await tab('demo-hv-a', parent.device);
    await learner.data.submitWork(work('Bản mới'));
    await parent.data.selectChild('demo-hv-b');

    const { core } = await tab('demo-admin', parent.device);
    expect(core.doc('submissions', handIn)).toMatchObject({ text: 'Bản mới', version: 3 });
    expect(core.doc('users', 'demo-ph')?.selectedStudentUid).toBe('demo-hv-b');
  });

  test('two tabs of one learner hand in one version after the other', async () => {
    const first = await tab('demo-hv-a');
    const second = await tab('demo-hv-a', first.device);
    await first.data.submitWork(work('Ba'));
    expect(await second.data.submitWork(work('Bốn'))).toMatchObject({ version: 4 });
    expect(second.core.doc('submissionVersions', `${handIn}_v3`)?.text).toBe('Ba');
  });

  test('of two hand-ins at the same moment the later is refused, not laid over the earlier', async () => {
    const first = await tab('demo-hv-a');
    const second = await tab('demo-hv-a', first.device);
    const answers = await Promise.allSettled([
      first.data.submitWork(work('Một')),
      second.data.submitWork(work('Hai')),
    ]);
    expect(answers).toMatchObject([{ status: 'fulfilled' }, { reason: { code: 'stale' } }]);
  });
});
