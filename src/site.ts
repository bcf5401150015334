/** The table of contents: every script of the site and the order in which the pages load them. */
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
  /** The page's first screen is made with it, so it runs ahead of the others. It must not need them to load. */
  readonly early?: true;
  /** The phone's page only names it: few people need it, and they fetch it at its first use. */
  readonly onDemand?: true;
}

/** What the pages stand on. Their frames load it before the table's scripts. */
export const runtimeScripts: readonly Script[] = [
  { name: 'support', source: 'runtime/support' },
  { name: 'doc-page', source: 'runtime/doc-page' },
  { name: 'android-media-controls', source: 'portal/frame/chrome/media-controls' },
];

/** The portal page's scripts in load order. The provider always comes last. */
export const portalScripts: readonly Script[] = [
  { name: 'image-slot', source: 'runtime/image-slot', early: true },
  {
    name: 'programs',
    global: 'OE_PROGRAMS',
    source: 'rules/curriculum/programs',
    form: 'value',
    pageOnly: true,
  },
  { name: 'class-ops', global: 'OEClassOps', source: 'rules/classes/index' },
  { name: 'enroll-ops', global: 'OEEnrollOps', source: 'rules/enrolment/index' },
  { name: 'materials', global: 'OEMaterials', source: 'rules/materials/index', pageOnly: true },
  {
    name: 'assign-ops',
    global: 'OEAssignOps',
    source: ['rules/coursework/index', 'portal/learner/submit-runner'],
  },
  { name: 'progress-ops', global: 'OEProgressOps', source: 'rules/progress/index' },
  { name: 'agg-ops', global: 'OEAggOps', source: 'rules/centre/aggregates' },
  { name: 'lms-view', global: 'OELmsView', source: 'rules/learner-view/index' },
  { name: 'ph-view', global: 'OEPhView', source: 'rules/parent-view/index' },
  { name: 'people-view', global: 'OEPeople', source: 'rules/people/directory/index' },
  { name: 'picker-ops', global: 'OEPicker', source: 'rules/picker/index' },
  { name: 'cert-ops', global: 'OECertOps', source: 'rules/certificates/index' },
  { name: 'admin-work-ops', global: 'OEAdminWork', source: 'rules/centre/work/index' },
  { name: 'student-clash-ops', global: 'OEStudentClash', source: 'rules/enrolment/clashes' },
  { name: 'catalog-ops', global: 'OECatalog', source: 'rules/places/index' },
  { name: 'bulk-move-ops', global: 'OEBulkMove', source: 'rules/schedule/bulk-move/index' },
  { name: 'family-ops', global: 'OEFamilyOps', source: 'rules/family-links/index' },
  { name: 'family-watch-ops', global: 'OEFamilyWatch', source: 'rules/access/family-watch' },
  { name: 'auth-session-ops', global: 'OEAuthSession', source: 'rules/access/sign-in' },
  { name: 'site-host', global: 'OESiteHost', source: 'rules/access/addresses', early: true },
  {
    name: 'rights-watch-ops',
    global: 'OERightsWatch',
    source: ['rules/access/rights-watch', 'portal/frame/rights/rights-trace'],
  },
  { name: 'schedule-ops', global: 'OEScheduleOps', source: 'rules/schedule/index' },
  { name: 'layout-ops', global: 'OELayoutOps', source: 'rules/layout/index' },
  { name: 'staff-ops', global: 'OEStaffOps', source: 'rules/staff/account-changes' },
  { name: 'people-ops', global: 'OEPeopleOps', source: 'rules/people/index' },
  { name: 'staff-fn-ops', global: 'OEStaffFn', source: 'rules/staff/index' },
  { name: 'staff-change-view', global: 'OEStaffChangeView', source: 'rules/staff/teacher-change' },
  { name: 'trusted-op', global: 'OETrustedOp', source: 'rules/access/trusted-calls' },
  { name: 'class-session-ops', global: 'OEClassSessionOps', source: 'rules/schedule/booking/room-slots' },
  {
    name: 'catalog-public',
    global: 'OE_CATALOG_PUBLIC',
    source: 'rules/curriculum/public-catalog',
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
  { name: 'wait-ops', global: 'OEWaitOps', source: 'rules/coverage/waiting/index' },
  { name: 'sessions-ops', global: 'OESessions', source: 'rules/curriculum/index' },
  { name: 'site-info', global: 'OESiteInfo', source: 'rules/website/facts/index', early: true },
  { name: 'site-content', global: 'OESiteContent', source: 'rules/website/content/index', early: true },
  { name: 'materials-context', global: 'OEMatCtx', source: 'portal/materials/context' },
  { name: 'r4-ops', global: 'OER4', source: 'rules/coverage/index' },
  { name: 'session-content', global: 'OESessionContent', source: 'rules/session-content/index' },
  { name: 'admin-ops-view', global: 'OEAdminOpsView', source: 'rules/centre/overview' },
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

/** Closes the list in the offline provider's place wherever a real centre is served. */
export const cloudProvider: Script = {
  name: 'auth',
  global: 'OEAuth',
  source: 'provider/cloud/index',
  form: 'value',
  pageOnly: true,
};

/** The portal's scripts as a real centre loads them, served below `operational/production/`. */
export const productionScripts: readonly Script[] = [
  ...runtimeScripts.filter(({ name }) => name === 'support'),
  ...portalScripts.filter(({ name }) => name !== cloudProvider.name),
  cloudProvider,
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
  {
    name: 'english',
    global: 'QuiloEnglish',
    source: 'mobile/language/to-english',
    pageOnly: true,
    early: true,
    onDemand: true,
  },
  {
    name: 'i18n',
    global: 'QuiloI18n',
    source: 'mobile/language/index',
    form: 'value',
    pageOnly: true,
    early: true,
  },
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
    type: "import('./provider/shared-demo/interface').SharedDemo",
    pageOnly: true,
  },
  {
    name: 'course-media',
    global: 'QuiloCourseMedia',
    source: 'mobile/courses/media/index',
  },
  { name: 'course-progress', global: 'QuiloCourseProgress', source: 'mobile/courses/progress' },
  { name: 'course-library', source: 'mobile/courses/library/opener' },
  {
    name: 'course-library-dialog',
    global: 'QuiloCourseLibraryDialog',
    source: 'mobile/courses/library/index',
    pageOnly: true,
    onDemand: true,
  },
  { name: 'runtime', global: 'QuiloMobileRuntime', source: 'runtime/phone', pageOnly: true },
  {
    name: 'admin-workflows',
    global: 'QuiloMobileAdmin',
    source: 'mobile/editors/admin/index',
    type: phoneNeighbour('AdminEditors'),
    pageOnly: true,
  },
  {
    name: 'content-workflows',
    global: 'QuiloMobileContent',
    source: 'mobile/editors/content/index',
    type: phoneNeighbour('SavingEditors'),
    pageOnly: true,
  },
  {
    name: 'workflows',
    global: 'QuiloMobileWorkflows',
    source: 'mobile/editors/workflows/index',
    type: phoneNeighbour('Workflows'),
    pageOnly: true,
  },
  {
    name: 'learning-summary',
    global: 'QuiloMobileLearning',
    source: 'mobile/model/learning-summary',
    pageOnly: true,
  },
  {
    name: 'external-links',
    global: 'QuiloExternalLinks',
    source: 'mobile/files/external-links',
    form: 'value',
  },
  {
    name: 'usability',
    global: 'QuiloUsability',
    source: 'mobile/ui/usability/index',
    form: 'value',
    pageOnly: true,
  },
  {
    name: 'week-calendar',
    global: 'QuiloWeekCalendar',
    source: 'mobile/screens/schedule/calendar/week',
    pageOnly: true,
  },
  {
    name: 'calendar',
    global: 'QuiloCalendar',
    source: 'mobile/screens/schedule/calendar/index',
    type: phoneNeighbour('Calendar'),
    pageOnly: true,
  },
  { name: 'browser-back', global: 'QuiloBrowserBack', source: 'mobile/shell/browser-back', pageOnly: true },
  {
    name: 'material-viewer',
    global: 'QuiloMaterialViewer',
    source: 'mobile/lessons/viewer/index',
    pageOnly: true,
  },
  {
    name: 'material-lessons',
    global: 'QuiloMaterialLessons',
    source: 'mobile/lessons/rules/index',
  },
  {
    name: 'course-builder',
    global: 'QuiloCourseBuilder',
    source: 'mobile/courses/builder/index',
    type: phoneNeighbour('CourseBuilder'),
    pageOnly: true,
    onDemand: true,
  },
  {
    name: 'notifications',
    global: 'QuiloNotifications',
    source: 'mobile/inbox/index',
    type: phoneNeighbour('Inbox'),
    pageOnly: true,
  },
  { name: 'app', source: 'mobile/app' },
  { name: 'motion', source: 'mobile/ui/motion' },
];

const asOnPhone = (name: string, source?: string): Script[] =>
  phoneScripts.filter((row) => row.name === name).map((row) => ({ ...row, source: source ?? row.source }));

/** The read-only window's rule modules, served below `operational/` and built as the portal's edition. */
export const operationalRules: readonly Script[] = portalRules(
  'materials',
  'assign-ops',
  'schedule-ops',
  'cert-ops',
);

/** Its other scripts. The page names only the first, which loads the rest as `operational/start/` says. */
export const operationalScripts: readonly Script[] = [
  { name: 'bootstrap', source: 'operational/start/bootstrap' },
  {
    name: 'operational-provider',
    global: 'QuiloOperationalProvider',
    source: 'provider/read-only/index',
    form: 'value',
  },
  ...asOnPhone('runtime'),
  ...asOnPhone('admin-workflows', 'operational/editors/admin'),
  ...asOnPhone('content-workflows', 'operational/editors/content'),
  ...asOnPhone('workflows', 'operational/editors/workflows'),
  ...asOnPhone('learning-summary'),
  ...asOnPhone('external-links'),
  { name: 'app', source: 'operational/app' },
];
