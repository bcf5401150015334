import { html } from '../html';
export const illustration = html``;
