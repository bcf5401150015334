/** The three places of the page that show an opened material, each with its own fields in the page's state. */
interface OpenSlot {
  readonly href: string;
  readonly title: string;
  readonly classId: string;
  readonly materialId: string;
  readonly busyId: string;
  readonly failId: string;
  readonly failText: string;
  readonly mime: string;
  readonly fileName: string;
  readonly notice: string;
}

/** Such as `lessonMatOpenHref`; lessons and classes share the notice line. */
function slot(prefix: string, notice: string): OpenSlot {
  return {
    href: `${prefix}OpenHref`,
    title: `${prefix}OpenTitle`,
    classId: `${prefix}OpenClassId`,
    materialId: `${prefix}OpenMatId`,
    busyId: `${prefix}OpenBusyId`,
    failId: `${prefix}FailId`,
    failText: `${prefix}FailText`,
    mime: `${prefix}OpenMime`,
    fileName: `${prefix}OpenName`,
    notice,
  };
}

export const OPEN_FIELDS = {
  class: slot('classMat', 'classMatNotice'),
  lesson: slot('lessonMat', 'classMatNotice'),
  admin: slot('mat', 'matNotice'),
};

export function slotOf(destination: string): OpenSlot {
  if (destination === 'admin' || destination === 'lesson') return OPEN_FIELDS[destination];
  return OPEN_FIELDS.class;
}
