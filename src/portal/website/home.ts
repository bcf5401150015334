export const pages = ['home'];

export function bindings() {
  return { isHome: true };
}
