import type { pageRoles } from '../provider/roles';

/** Open to all. */
type WebsitePage =
  | 'home'
  | 'course'
  | 'eco'
  | 'about'
  | 'campus'
  | 'news'
  | 'article'
  | 'policy'
  | 'docs'
  | 'docSet'
  | 'pricing'
  | 'careers'
  | 'quiz'
  | 'contact'
  | 'thanks'
  | 'brandKit';

/** Every page that there is. One for signed-in users begins as a row of the provider's `pageRoles`. */
export type PageKey = WebsitePage | 'login' | keyof typeof pageRoles;
