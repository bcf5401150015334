/** Whoever catches it by its code asks the user before the draft is thrown away. */
export function unsaved(): Error {
  return Object.assign(new Error('Có thay đổi chưa lưu.'), { code: 'unsaved' });
}
