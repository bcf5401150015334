/*
 * Holds a started cloud provider over a small test cloud to the shared contract suites.
 */
import { describeProvider, describeWrites } from '../../../test/contract/suite';
import { smallCloud } from '../../../test/fixtures/cloud-page';

const create = async () => (await (await smallCloud()).started()).provider;
describeProvider('cloud', create);
describeWrites('cloud', create);
