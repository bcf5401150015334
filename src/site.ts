/**
 * The table of contents: every script of the site and the order in which the pages load them.
 * A row whose source does not exist is left out of the build; the pages work without it.
 */
export interface Script {
  /** The served file, without its ending. */
  readonly name: string;
  /** The one global that the script sets. */
  readonly global?: string;
  /** Module or modules below `src/`, whose exports together become the global. */
  readonly source: string | readonly string[];
  /** `value`: the global is the module's default export. `adds`: the exports join a global that an earlier script made. */
  readonly form?: 'value' | 'adds';
  /** Where several sources may stand behind one global (every provider is an `OEAuth`): the type that they share. */
  readonly type?: string;
  /** Registered on the page alone, never as `module.exports`. */
  readonly pageOnly?: true;
}

/** What the pages stand on. Their frames load it before the table's scripts. */
export const runtimeScripts: readonly Script[] = [
  { name: 'support', source: 'runtime/support' },
  { name: 'doc-page', source: 'runtime/doc-page' },
  { name: 'android-media-controls', source: 'portal/frame/media-controls' },
];

/** The portal page's scripts in load order. The provider always comes last. */
export const portalScripts: readonly Script[] = [
  { name: 'image-slot', source: 'runtime/image-slot' },
  { name: 'programs', global: 'OE_PROGRAMS', source: 'rules/programs', form: 'value', pageOnly: true },
  { name: 'class-ops', global: 'OEClassOps', source: 'rules/class-ops' },
  { name: 'enroll-ops', global: 'OEEnrollOps', source: 'rules/enroll-ops' },
  { name: 'materials', global: 'OEMaterials', source: 'rules/materials', pageOnly: true },
  { name: 'assign-ops', global: 'OEAssignOps', source: ['rules/assign-ops', 'portal/learner/submit-runner'] },
  { name: 'progress-ops', global: 'OEProgressOps', source: 'rules/progress-ops' },
  { name: 'agg-ops', global: 'OEAggOps', source: 'rules/agg-ops' },
  { name: 'lms-view', global: 'OELmsView', source: 'rules/lms-view' },
  { name: 'ph-view', global: 'OEPhView', source: 'rules/ph-view' },
  { name: 'people-view', global: 'OEPeople', source: 'rules/people-view' },
  { name: 'picker-ops', global: 'OEPicker', source: 'rules/picker-ops' },
  { name: 'cert-ops', global: 'OECertOps', source: 'rules/cert-ops' },
  { name: 'admin-work-ops', global: 'OEAdminWork', source: 'rules/admin-work-ops' },
  { name: 'student-clash-ops', global: 'OEStudentClash', source: 'rules/student-clash-ops' },
  { name: 'catalog-ops', global: 'OECatalog', source: 'rules/catalog-ops' },
  { name: 'bulk-move-ops', global: 'OEBulkMove', source: 'rules/bulk-move-ops' },
  { name: 'family-ops', global: 'OEFamilyOps', source: 'rules/family-ops' },
  { name: 'family-watch-ops', global: 'OEFamilyWatch', source: 'rules/family-watch-ops' },
  { name: 'auth-session-ops', global: 'OEAuthSession', source: 'rules/auth-session-ops' },
  { name: 'site-host', global: 'OESiteHost', source: 'rules/site-host' },
  {
    name: 'rights-watch-ops',
    global: 'OERightsWatch',
    source: ['rules/rights-watch-ops', 'portal/frame/rights-trace'],
  },
  { name: 'schedule-ops', global: 'OEScheduleOps', source: 'rules/schedule-ops' },
  { name: 'layout-ops', global: 'OELayoutOps', source: 'rules/layout-ops' },
  { name: 'staff-ops', global: 'OEStaffOps', source: 'rules/staff-ops' },
  { name: 'people-ops', global: 'OEPeopleOps', source: 'rules/people-ops' },
  { name: 'staff-fn-ops', global: 'OEStaffFn', source: 'rules/staff-fn-ops' },
  { name: 'staff-change-view', global: 'OEStaffChangeView', source: 'rules/staff-change-view' },
  { name: 'trusted-op', global: 'OETrustedOp', source: 'rules/trusted-op' },
  { name: 'class-session-ops', global: 'OEClassSessionOps', source: 'rules/class-session-ops' },
  {
    name: 'catalog-public',
    global: 'OE_CATALOG_PUBLIC',
    source: 'rules/catalog-public',
    form: 'value',
    pageOnly: true,
  },
  {
    name: 'catalog-client',
    global: 'OECatalog',
    source: 'portal/materials/catalog-client',
    form: 'adds',
    pageOnly: true,
  },
  { name: 'wait-ops', global: 'OEWaitOps', source: 'rules/wait-ops' },
  { name: 'sessions-ops', global: 'OESessions', source: 'rules/sessions-ops' },
  { name: 'site-info', global: 'OESiteInfo', source: 'rules/site-info' },
  { name: 'site-content', global: 'OESiteContent', source: 'rules/site-content' },
  { name: 'materials-context', global: 'OEMatCtx', source: 'portal/materials/context' },
  { name: 'r4-ops', global: 'OER4', source: 'rules/r4-ops' },
  { name: 'session-content', global: 'OESessionContent', source: 'rules/session-content' },
  { name: 'admin-ops-view', global: 'OEAdminOpsView', source: 'rules/admin-ops-view' },
  {
    name: 'auth',
    global: 'OEAuth',
    source: 'provider/local/portal',
    form: 'value',
    type: "import('./provider/contract').Provider",
    pageOnly: true,
  },
];
