// The published types would bring all of Express's along; it needs no more than Node's own request and response.
declare module 'compression' {
  export default function compression(): import('./mount').Handler;
}
