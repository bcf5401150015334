/** The rule modules that several subjects cannot do without. */
import { loaded } from './errors';

export const materialRules = () => loaded(globalThis.OEMaterials, 'Thiếu module học liệu.');
export const progressRules = () => loaded(globalThis.OEProgressOps, 'Thiếu module báo cáo tiến độ.');
export const scheduleRules = () => loaded(globalThis.OEScheduleOps, 'Thiếu module lịch học.');

/** The key that the server keeps beside names and titles, for the search. */
export const searchKey = (typed: string) => globalThis.OEPeopleOps?.noMark(typed) ?? typed.toLowerCase();
