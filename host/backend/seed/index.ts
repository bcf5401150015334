import '../../../demo/edition';
import { demoCentre } from '../../../demo/centre';
import { accounts, teachers } from '../../../demo/people';
import { fields } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { seedPassword as password } from '../../../src/provider/cloud/seed-accounts';
import { roleLabels } from '../../../src/provider/roles';
import type { Seed } from '../services';
import { cloudForm, laterTeacher } from './cloud-form';
import { curricula } from './curricula';
import { grown, type Size } from './growth';

/** Can sign in, and waits for an administrator to give a role. */
export const newcomer = { uid: 'newcomer', email: 'nguoi-moi@quilo.example', name: 'Đinh Thu Trang' };

const laterName = teachers.find(({ uid }) => uid === laterTeacher.uid)?.name;

/** The demo centre as it stands today, in the form that the cloud keeps. Every account has the same password. */
export function centreSeed(size: Size = {}): Seed {
  return {
    accounts: [
      ...accounts.map(({ email, role, name }) => ({ email, title: `${roleLabels[role]} ${name}` })),
      {
        email: laterTeacher.email,
        title: `${roleLabels.gv} ${laterName}, sắp nhận lớp ${laterTeacher.classId}`,
      },
      { email: newcomer.email, title: `${newcomer.name}, chưa có vai trò` },
    ].map((account) => ({ ...account, password })),

    fill(services) {
      const { data, assets } = demoCentre();
      const { collections, files } = grown(data, size);
      services.documents.commit([
        ...cloudForm(collections),
        ...curricula(Object.values(data.collections.materials ?? {}).map(fields)),
        // Every commit derives its aggregates, so they are complete from the first one on.
        { path: 'aggMeta/state', data: { attReady: true, enrollReady: true, checkedAtMs: Date.now() } },
      ]);
      const users = services.documents
        .list('users')
        .map(([uid, { email, name }]) => ({ uid, email: text(email), name: text(name) }));
      services.accounts.add(...[...users, newcomer].map((account) => ({ ...account, password })));
      services.files.put(
        ...Object.entries(files).flatMap(([path, { assetPath, mime }]) => {
          const bytes = assets.get(text(assetPath));
          return bytes ? { path, bytes, contentType: text(mime) } : [];
        }),
      );
    },
  };
}

export const seed = centreSeed();
