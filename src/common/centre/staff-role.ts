/** Teachers and administrators, as against learners and parents. */
export function isStaffRole(role: unknown): role is 'gv' | 'admin' {
  return role === 'gv' || role === 'admin';
}
