import { provenFacts } from '../../src/operational/start/configuration';

/**
 * The read-only window opens learners' materials and homework only on a record of a look at the centre's real backend.
 * The local one needs no such key, so it answers with a record that says of itself that it is made up.
 */
export const localOperationalSettings = {
  policy: 'read-only',
  capabilities: { materialReferenceKeyReady: true },
  keyReferenceProof: {
    source: 'SYNTHETIC: made up by the local backend',
    sha256: '0'.repeat(64),
    ...provenFacts,
    fieldsReturned: [],
    metadataObservedAt: '1970-01-01T00:00:00.000Z',
    documentCreateTime: '1970-01-01T00:00:00.000000Z',
    documentUpdateTime: '1970-01-01T00:00:00.000000Z',
    proofMeaning: 'Synthetic: no real backend was looked at.',
    limitation: 'It holds for the local backend alone and must never be uploaded.',
  },
};
