import { beforeAll } from 'vitest';
import { loadScripts } from '../../../../test/globals';
import { describeProvider, describeWrites } from '../../contract-suite';
import { phoneCentre } from './fixture';

beforeAll(() =>
  loadScripts(
    'cert-ops',
    'schedule-ops',
    'materials',
    'assign-ops',
    'progress-ops',
    'admin-work-ops',
    'programs',
  ),
);

const create = () => phoneCentre().provider;
describeProvider('phone', create);
describeWrites('phone', create);
