/**
 * The table of contents: every script of the site and the order in which the pages load them.
 * A row whose source does not exist is left out of the build; the pages work without it.
 */
export interface Script {
  /** The served file, without its ending. */
  readonly name: string;
  /** Where the file lies below the site when the host serves another one under the name. */
  readonly file?: string;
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
    file: 'demo-auth',
    global: 'OEAuth',
    source: 'provider/local/portal',
    form: 'value',
    type: "import('./provider/contract').Provider",
    pageOnly: true,
  },
];

const phoneNeighbour = (name: string) => `import('./mobile/companions').${name}`;

const portalRules = (...names: readonly string[]): Script[] =>
  names.flatMap((name) =>
    portalScripts.filter((row) => row.name === name).map((row) => ({ ...row, name: `domain/${name}` })),
  );

/**
 * The phone app's scripts in load order, served below `mobile/`. Rule modules are the portal's, built as the phone's
 * edition. Where a type is named, the shell runs without the script and says there what it calls of it.
 */
export const phoneScripts: readonly Script[] = [
  { name: 'i18n', global: 'QuiloI18n', source: 'mobile/language', type: phoneNeighbour('Language') },
  ...portalRules('materials', 'assign-ops', 'schedule-ops', 'cert-ops'),
  {
    name: 'domain/auth',
    global: 'OEAuth',
    source: 'provider/local/phone',
    form: 'value',
    type: "import('./provider/contract').Provider",
    pageOnly: true,
  },
  {
    name: 'shared-demo',
    global: 'QuiloSharedDemo',
    source: 'provider/shared-demo/client',
    form: 'value',
    type: phoneNeighbour('SharedDemo'),
    pageOnly: true,
  },
  {
    name: 'course-media',
    global: 'QuiloCourseMedia',
    source: 'mobile/courses/media',
    type: phoneNeighbour('CourseMedia'),
  },
  { name: 'course-progress', source: 'mobile/courses/progress' },
  { name: 'course-library', source: 'mobile/courses/library' },
  { name: 'runtime', global: 'QuiloMobileRuntime', source: 'runtime/phone', pageOnly: true },
  {
    name: 'admin-workflows',
    global: 'QuiloMobileAdmin',
    source: 'mobile/editors/admin',
    type: phoneNeighbour('AdminEditors'),
    pageOnly: true,
  },
  {
    name: 'content-workflows',
    global: 'QuiloMobileContent',
    source: 'mobile/editors/content',
    type: phoneNeighbour('Editors'),
    pageOnly: true,
  },
  {
    name: 'workflows',
    global: 'QuiloMobileWorkflows',
    source: 'mobile/editors/workflows',
    type: phoneNeighbour('Workflows'),
    pageOnly: true,
  },
  {
    name: 'learning-summary',
    global: 'QuiloMobileLearning',
    source: 'mobile/learning-summary',
    pageOnly: true,
  },
  { name: 'external-links', global: 'QuiloExternalLinks', source: 'mobile/external-links', form: 'value' },
  { name: 'usability', global: 'QuiloUsability', source: 'mobile/usability', form: 'value', pageOnly: true },
  { name: 'week-calendar', global: 'QuiloWeekCalendar', source: 'mobile/week-calendar', pageOnly: true },
  {
    name: 'calendar',
    global: 'QuiloCalendar',
    source: 'mobile/calendar',
    type: phoneNeighbour('Calendar'),
    pageOnly: true,
  },
  { name: 'browser-back', global: 'QuiloBrowserBack', source: 'mobile/browser-back', pageOnly: true },
  {
    name: 'material-viewer',
    global: 'QuiloMaterialViewer',
    source: 'mobile/lessons/viewer',
    type: phoneNeighbour('MaterialViewer'),
    pageOnly: true,
  },
  {
    name: 'material-lessons',
    global: 'QuiloMaterialLessons',
    source: 'mobile/lessons/lessons',
    type: phoneNeighbour('MaterialLessons'),
    pageOnly: true,
  },
  { name: 'course-builder', source: 'mobile/courses/builder', pageOnly: true },
  {
    name: 'notifications',
    global: 'QuiloNotifications',
    source: 'mobile/inbox',
    type: phoneNeighbour('Inbox'),
    pageOnly: true,
  },
  { name: 'app', source: 'mobile/app' },
  { name: 'motion', source: 'mobile/motion' },
];
