export function lessons(): QuiloMaterialLessons {
  if (!globalThis.QuiloMaterialLessons) throw new Error('Chưa tải được phần bài học.');
  return globalThis.QuiloMaterialLessons;
}

export async function viewerWith(member: keyof QuiloMaterialViewer): Promise<QuiloMaterialViewer> {
  if (!globalThis.QuiloMaterialViewer?.[member]) await loadScript('material-viewer');
  if (!globalThis.QuiloMaterialViewer) throw new Error('Chưa tải được trình xem học liệu.');
  return globalThis.QuiloMaterialViewer;
}

/** The rules for course files. A file opens without them too, only with no guide and untrimmed. */
export async function courseMedia(): Promise<QuiloCourseMedia | undefined> {
  if (!globalThis.QuiloCourseMedia) await loadScript('course-media').catch(() => {});
  return globalThis.QuiloCourseMedia;
}

const underWay = new Map<string, Promise<void>>();

/**
 * Runs one of the page's scripts when what it brings is missing: it waits for its first use, or it failed to load.
 * Scripts that the page does not have are left out.
 */
export function loadScript(name: string): Promise<void> {
  // Run twice, a script would answer every click twice.
  const loading = underWay.get(name) ?? runScript(name).finally(() => underWay.delete(name));
  underWay.set(name, loading);
  return loading;
}

function runScript(name: string): Promise<void> {
  const present = [...document.scripts].find(({ src }) =>
    new URL(src || location.href).pathname.endsWith(`/${name}.js`),
  );
  if (!present) return Promise.resolve();
  return new Promise((resolve, reject) => {
    const again = document.createElement('script');
    again.src = present.src;
    again.onload = () => resolve();
    again.onerror = () => {
      again.remove();
      reject(new Error('Chưa tải được phần học liệu. Kiểm tra kết nối rồi thử lại.'));
    };
    document.head.append(again);
  });
}
