/** `QuiloMobileContent`: materials, assignments, reports, certificates, people, the website's notices and the change log. */
import { contentEditors } from './editors';

export const { render, save } = contentEditors();
