import { expect, test } from 'vitest';
import { openingType, plainBytes, webLink } from './file-types';

test.each([
  ['application/pdf', 'application/pdf'],
  ['Text/Plain; charset=utf-8', 'text/plain'],
  ['text/plain;a=b,text/html', 'text/plain'],
  ['image/png;,image/svg+xml', 'image/png'],
  ['text/plain,text/html', plainBytes],
  [
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  ],
  ['application/json', 'application/json'],
  ['text/html', plainBytes],
  [' Text/HTML ; charset=utf-8', plainBytes],
  ['application/xhtml+xml', plainBytes],
  ['image/svg+xml', plainBytes],
  ['text/xml', plainBytes],
  ['application/xml', plainBytes],
  ['text/javascript', plainBytes],
  ['application/x-javascript', plainBytes],
  ['application/vnd.android.package-archive', plainBytes],
  ['application/x-msdownload', plainBytes],
  ['image/jpg', 'image/jpg'],
  ['audio/x-wav', 'audio/x-wav'],
  ['application/vnd.ms-excel', 'application/vnd.ms-excel'],
  ['html', plainBytes],
  ['', plainBytes],
  [undefined, plainBytes],
])('a file of type %j opens as %j', (claimed, opened) => {
  expect(openingType(claimed)).toBe(opened);
});

test.each([
  ['https://example.org/a?b=1', 'https://example.org/a?b=1'],
  [' HTTP://example.org ', 'HTTP://example.org'],
  ['javascript:alert(1)', ''],
  ['data:text/html,<b>', ''],
  ['//example.org', ''],
  [null, ''],
])('the link %j goes out as %j', (link, out) => {
  expect(webLink(link)).toBe(out);
});
