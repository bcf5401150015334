export const pages = ['home'];
