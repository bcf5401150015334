import { expect, test, vi } from 'vitest';
import { openFile } from './open-file';

const word = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

test.each([
  ['phieu.pdf', 'application/pdf', { pdfViewerEnabled: true }, 'shown'],
  ['phieu.pdf', 'application/pdf', { pdfViewerEnabled: false }, 'saved'],
  ['bai.docx', word, {}, 'saved'],
  ['bai.html', 'text/html', {}, 'saved'],
])('%s of type %s, where the browser is %j, is %s', (fileName, type, browser, outcome) => {
  const link = { download: '', click: vi.fn() };
  const assign = vi.fn();
  vi.stubGlobal('navigator', browser);
  vi.stubGlobal('location', { assign });
  vi.stubGlobal('document', { createElement: () => link });
  openFile({ href: 'blob:a', fileName, type });
  expect([assign.mock.calls.length, link.download]).toEqual(outcome === 'shown' ? [1, ''] : [0, fileName]);
  if (type !== word) return;
  openFile({ href: 'blob:a', title: 'Unit 3. Animals', type });
  expect(link.download).toBe('Unit 3. Animals.docx');
});
