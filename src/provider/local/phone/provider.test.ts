/*
 * Runs the shared contract suites, the general one and the one for writes, against the phone
 * provider; `create` builds a new centre at each call.
 */
import { beforeAll } from 'vitest';
import { describeProvider, describeWrites } from '../../../../test/contract/suite';
import { loadScripts } from '../../../../test/fixtures/globals';
import { phoneCentre } from '../../../../test/fixtures/phone-provider';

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
