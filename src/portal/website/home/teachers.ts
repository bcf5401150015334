import type { Pages, Portal } from '../../portal';

export const pages: Pages = ['home'];

export function bindings(page: Portal) {
  const { HOMEBLOCKS, TEACHERS } = page.siteView();
  const { teacherPhotoNote = '' } = page.siteInfo();
  return {
    team: HOMEBLOCKS,
    teachers: TEACHERS.map(({ key, role, name, bio, image, credit, illustrative }) => ({
      key,
      role,
      name,
      image,
      credit,
      bio: illustrative ? [bio, teacherPhotoNote].filter(Boolean).join(' ') || 'Ảnh minh họa.' : bio,
    })),
  };
}
