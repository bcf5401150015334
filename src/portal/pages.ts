import type { pageRoles } from '../provider/roles';

/** Open to all. */
export const websitePages = [
  'home',
  'course',
  'eco',
  'about',
  'campus',
  'news',
  'article',
  'policy',
  'docs',
  'docSet',
  'pricing',
  'careers',
  'quiz',
  'contact',
  'thanks',
  'brandKit',
] as const;

/** Every page that there is. One for signed-in users begins as a row of the provider's `pageRoles`. */
export type PageKey = (typeof websitePages)[number] | 'login' | keyof typeof pageRoles;
