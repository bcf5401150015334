import { type Change, newsIn } from '../../common/edits';
import type { DataOperations, UserRow } from '../../provider/contract';
import type { Portal } from '../portal';

type Facts = Partial<Pick<UserRow, 'name' | 'role' | 'active'>>;

const factsOf = ({ name = '', role, active = true }: Facts): Facts => ({ name, role, active });

interface Listed {
  patchRows(patch: (row: UserRow) => UserRow): void;
}

/**
 * For a button beside an account. What it asks for itself is no news. The list that shows the account takes the news at
 * once: read again over a slow line, it would have the next press refused for them too.
 */
export async function accountNews(
  page: Portal,
  data: DataOperations,
  shown: UserRow | null | undefined,
  asked: Facts,
  list?: Listed,
): Promise<Change[]> {
  const stored = shown && (await data.userOf(shown.uid));
  if (!stored) return [];
  const news = newsIn(factsOf(stored), factsOf(shown), asked);
  if (news.length > 0) {
    page.ghiNhoNguoiDung([stored]);
    list?.patchRows((row) => (row.uid === stored.uid ? { ...row, ...stored } : row));
  }
  const { name = '', role, active } = stored;
  const words = {
    name: { label: 'Họ tên', stored: name },
    role: { label: 'Vai trò', stored: page.roleLabelOf(role) },
    active: { label: 'Trạng thái', stored: active === false ? 'Ngừng hoạt động' : 'Đang hoạt động' },
  };
  return news.map((fact) => words[fact]);
}
