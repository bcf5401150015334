/** This machine, as a phone on the network reaches it. Browsers keep some of their functions from such a page. */
export const plainHost = 'phone.test';

export const overPlainHttp = (origin: string): string => origin.replace('localhost', plainHost);
