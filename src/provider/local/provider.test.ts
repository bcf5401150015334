import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../test/globals';
import { fixtureCore } from './fixture';
import { offlineProvider } from './provider';

beforeAll(() => loadScripts('cert-ops', 'admin-work-ops', 'progress-ops', 'schedule-ops', 'materials', 'assign-ops'));

test('smoke', async () => {
  const core = fixtureCore('demo-admin');
  const { data } = offlineProvider(core);
  console.log(JSON.stringify(await data.adminReport({ classId: 'WAY-01', from: '2026-09-01', to: '2026-09-30' }), null, 1));
  console.log(JSON.stringify(await data.adminWork('toGrade'), null, 1));
  console.log(JSON.stringify(await data.adminWork('noLog'), null, 1));
  console.log(JSON.stringify(await data.classRosterPage('WAY-01', 'history')));
  console.log(JSON.stringify(await data.classWorkStats('WAY-01', ['a-letter'])));
  expect(1).toBe(1);
});
