/** `QuiloMobileAdmin`: the office's editors of classes, enrolments, family links and sessions. */
import { followCoursePicker } from './class-form';
import { adminEditors } from './editors';

export const { render, save, allPages } = adminEditors();

document.addEventListener('change', followCoursePicker);
