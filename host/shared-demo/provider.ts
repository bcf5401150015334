/** The phone's own provider, run on the server: the same rights and the same checks. */
import { readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { compileFunction } from 'node:vm';
import { fields } from '../../src/common/record';
import { text } from '../../src/common/text';
import { deviceCore } from '../../src/provider/local/core/device-core';
import type { Environment, Rules } from '../../src/provider/local/core/environment';
import { phoneProvider } from '../../src/provider/local/phone/provider';
import { phoneScripts } from '../../src/site';

/** The very scripts that the phone loads, since its edition of the rules differs from the portal's. */
function phoneRules(site: string): Rules {
  const rules: Rules = {};
  for (const { name, global } of phoneScripts) {
    if (!name.startsWith('domain/') || global === 'OEAuth') continue;
    const filename = join(site, 'mobile', `${name}.js`);
    compileFunction(readFileSync(filename, 'utf8'), ['globalThis'], { filename })(rules);
  }
  return rules;
}

export function serverProvider(site: string, files: Environment['files']) {
  const shipped = fields(JSON.parse(readFileSync(join(site, 'demo-data.json'), 'utf8')));
  const environment: Environment = {
    // Nothing is remembered from one caller to the next, and the centre keeps the records once a request is through.
    device: { read: () => null, write() {}, remove() {} },
    files,
    fetchFile: async (address) => new Blob([await readFile(join(site, address))]),
    urls: { create: () => '', revoke() {} },
    rules: phoneRules(site),
    now: () => Date.now(),
    random: Math.random,
    announce() {},
  };
  const core = deviceCore(shipped, environment, { storeKey: 'records', accountKey: 'account' });
  // A file on the disk has no media type, and a certificate's is checked before it is attached.
  core.readFile = async (path) => {
    const bytes = await files.read(path);
    return bytes?.slice(0, bytes.size, text(core.store.get('demoFiles', path)?.mime));
  };
  const { provider } = phoneProvider(core, { announceFileScope() {} });
  return { core, provider };
}
