import type { Pages } from '../../portal';

export const pages: Pages = ['home'];
