/** What may be read of the real centre, and the words for what may not. Whatever is not listed here is refused. */

export const READ_METHODS: readonly string[] = Object.freeze([
  'adminSiteContent',
  'adminOps',
  'adminOpsByScreen',
  'aggState',
  'attendanceOf',
  'callReadOp',
  'certHistory',
  'classAudience',
  'classRosterPage',
  'classSeatsFor',
  'classSessionSummary',
  'classesByIds',
  'classesOfStudent',
  'countClasses',
  'countFamilyLinks',
  'countUsers',
  'getCurriculum',
  'getMaterialStaffMeta',
  'getSessionPlan',
  'getSessionStandardAdmin',
  'gvMyClassesAll',
  'linksFor',
  'listAssignments',
  'listAuditPage',
  'listAttendance',
  'listCertificates',
  'listCertificatesPage',
  'listClassesPage',
  'listFamilyLinksPage',
  'listGrades',
  'listMaterials',
  'listMaterialsPage',
  'listPeoplePage',
  'listReports',
  'listSessionLogs',
  'listSessionsRange',
  'listSubmissionVersions',
  'listSubmissions',
  'listUsersPage',
  '_workScope',
  'materialsBySource',
  'mobileClassSummary',
  'myClasses',
  'myFamilyLinks',
  'openCertificate',
  'openMaterial',
  'openSubmissionFile',
  'publicSiteContent',
  'readSessionStandard',
  'recordSession',
  'roster',
  'rosterForSession',
  'selectChild',
  'searchPeoplePage',
  'searchUsersPage',
  'sessionById',
  'sessionLog',
  'staffDirectory',
  'userOf',
  'usersByIds',
]);

/** These stand on the server's reference key of the materials, and stay closed until that is known to exist. */
export const REFERENCE_KEY_CALLABLES: readonly string[] = Object.freeze([
  'learnerMaterialList',
  'learnerMaterialLink',
  'learnerAssignmentList',
  'learnerAssignmentGet',
]);

/**
 * Names that may be passed to `callReadOp`, apart from the methods above even where a name such as
 * 'certHistory' stands in both lists. Being listed is not enough for the four spread in at the
 * end: 'learnerMaterialList' still answers 'quilo/capability-required' without the capability. The
 * 18 names written here and those four make the 22 that the test counts.
 */
export const READ_CALLABLES: readonly string[] = Object.freeze([
  'adminOpsStats',
  'adminReport',
  'adminScheduleConflicts',
  'adminWork',
  'bulkMoveList',
  'bulkMovePreview',
  'catalogRefs',
  'certHistory',
  'certList',
  'classRosterPage',
  'classWorkStats',
  'enrollPreview',
  'gvMyClasses',
  'gvProgramMaterials',
  'sessionStandardRead',
  'sessionStudentPreview',
  'staffDirectory',
  'subSessionContext',
  ...REFERENCE_KEY_CALLABLES,
]);

/**
 * The default wording of `policyError`, and so what every operation closed by `refusalOf` says.
 */
export const READ_ONLY_MESSAGE =
  'Tài khoản thật đang ở chế độ chỉ đọc để xác minh phạm vi dữ liệu. Thao tác ghi chưa được mở.';
export const SUBSTITUTE_READ_MESSAGE =
  'Chưa có API đọc nhật ký và điểm danh theo quyền buổi dạy thay. Dữ liệu này đang được ẩn để tránh đọc sai phạm vi.';
export const REFERENCE_KEY_MESSAGE =
  'Chưa xác nhận khóa tham chiếu học liệu đã được khởi tạo. Tải lại qua bản phát hành đã xác minh trước khi đọc.';
export const CLASS_SCOPE_MESSAGE = 'Lớp không nằm trong phạm vi tài khoản đang đăng nhập.';
export const SUBSTITUTE_CLASS_READ_MESSAGE =
  'Buổi dạy thay chỉ cấp quyền theo từng buổi. Chức năng đọc dữ liệu cấp lớp này chưa được hỗ trợ.';
/**
 * `checkState` gives this for a row that is not published; a row marked as withdrawn is caught
 * earlier there and has its own words.
 */
export const MATERIAL_STATE_MESSAGE = 'Học liệu chưa được phát hành hoặc đã bị thu hồi.';

/**
 * The template members multiply out, so the last two lines stand for two pagination reasons and
 * four material reasons. A misspelt reason fails to compile.
 */
type Reason =
  | 'read-only'
  | 'read-only-callable'
  | 'capability-required'
  | 'signed-out'
  | 'provider-contract'
  | 'bad-argument'
  | 'stale-actor'
  | 'scope-mismatch'
  | 'substitute-data-unavailable'
  | 'read-scope-unavailable'
  | 'ambiguous-material'
  | `pagination-${'limit' | 'loop'}`
  | `material-${'not-found' | 'revoked' | 'not-published' | 'not-released'}`;

/**
 * 'permission-denied' is the one code without the prefix, so a check for 'quilo/' alone does not
 * catch every refusal.
 */
export type RefusalCode = `quilo/${Reason}` | 'permission-denied';

/**
 * A caller that passes another code should pass its message too, or the error keeps the read-only
 * wording.
 */
export function policyError(
  method: string,
  code: RefusalCode = 'quilo/read-only',
  message = READ_ONLY_MESSAGE,
): Error {
  // The result stays a real `Error` with its stack, and callers tell refusals apart by `code` and
  // `method` rather than by the translated text.
  return Object.assign(new Error(message), { code, method });
}

/** What stands in a refused operation's place. It fails as a promise, as the operation itself would. */
export function refusalOf(method: string): () => Promise<never> {
  return () => Promise.reject(policyError(method));
}
