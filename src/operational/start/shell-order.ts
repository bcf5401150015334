/** Loaded only once the provider is read-only. The first four replace the production scripts' globals of the same names. */
export const shellOrder = [
  'domain/materials',
  'domain/assign-ops',
  'domain/schedule-ops',
  'domain/cert-ops',
  'runtime',
  'admin-workflows',
  'content-workflows',
  'workflows',
  'learning-summary',
  'external-links',
  'app',
] as const;
