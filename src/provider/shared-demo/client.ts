/** `QuiloSharedDemo`. A phone whose host names no server is left as it is. */
import { fields } from '../../common/record';
import { text } from '../../common/text';
import { connect } from './connect';

const { QuiloSharedDemoConfig: config, OEAuth: provider } = globalThis;

export default config && provider?.demoSync
  ? connect(text(fields(config).endpoint), provider, provider.demoSync)
  : undefined;
