import type { InboxPage } from '../../provider/shared-demo/protocol';
import { childInView } from './identity';

export const notConnected = 'Thông báo cần kết nối LMS.';

function server() {
  if (!globalThis.QuiloSharedDemo) throw new Error(notConnected);
  return globalThis.QuiloSharedDemo;
}

export async function askInbox(query: Readonly<Record<string, string>>): Promise<InboxPage> {
  return server().notificationRequest(
    `/notifications?${new URLSearchParams({ ...query, ...childInView() })}`,
  );
}

export async function tell(path: '/notification-read' | '/push-device', body: object): Promise<void> {
  await server().notificationRequest(path, { ...body, ...childInView() });
}
