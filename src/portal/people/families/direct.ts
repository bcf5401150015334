/** All links, on the roles page. Here an administrator writes them directly, without proposal and approval. */
import type { Change } from '../../../common/edits';
import { fields } from '../../../common/record';
import type { DataOperations, Row } from '../../../provider/contract';
import type { FamilyLink } from '../../../records';
import { bound } from '../../kit/form';
import { reasonOf, tellsAll } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Pages, Portal } from '../../portal';
import { joined } from '../directory/table';
import { candidates, linkPages } from './lists';
import { linkNews, nameOfKey, pairOf } from './rows';

interface State {
  readonly famNewParent: string;
  readonly famNewStudent: string;
  readonly familyBusy: boolean;
  readonly famLinksNotice: Notice | null;
}

export const state: State = { famNewParent: '', famNewStudent: '', familyBusy: false, famLinksNotice: null };
export const pages: Pages = ['adminRoles'];

/** What was searched for in a link dialog was meant for that link. */
export function entered(page: Portal): void {
  for (const list of [candidates.ph(page), candidates.hv(page)]) if (list.filtered) list.clearFilters();
}

export function updated(page: Portal): void {
  if (page.isAdminNow()) for (const list of [linkPages, candidates.ph, candidates.hv]) list(page).want();
}

const refuse = (page: Portal, said: string) => page.setState({ famLinksNotice: notice(said, 'danger') });

function write(
  page: Portal,
  ask: (data: DataOperations) => Promise<void>,
  okText: string,
  failure: string,
  changes?: (data: DataOperations) => Promise<readonly Change[]>,
): void {
  save(page, {
    busy: 'familyBusy',
    content: okText,
    changes,
    ask,
    done: () => page.setState({ famLinksNotice: notice(okText) }),
    failed(error) {
      // The demo has no such writes, and says so: otherwise the administrator would doubt their rights.
      const isDemo = fields(error).code === 'demo-only';
      const refusal = isDemo ? `${failure} ${reasonOf(error, '')}` : failure;
      refuse(page, tellsAll(error) ? reasonOf(error, failure) : refusal);
    },
    reread: () => page.loadPortalData(page.liveAuth()),
  });
}

function create(page: Portal): void {
  const { famNewParent: parent, famNewStudent: student } = page.state;
  if (!parent || !student) refuse(page, 'Chọn phụ huynh và học viên.');
  else if (!page.isAdminNow()) refuse(page, 'Bạn không có quyền thực hiện thao tác này.');
  else
    write(
      page,
      (data) => data.createFamilyLink(parent, student),
      'Đã tạo liên kết.',
      'Không tạo được liên kết (trùng hoặc thiếu quyền).',
    );
}

/** A contact link has no two uids to be found by. */
function setStatus(data: DataOperations, { id, parentUid, studentUid }: Row<FamilyLink>, ends: boolean) {
  if (!parentUid || !studentUid) return data.updateFamilyLinkStatus(id, ends ? 'ended' : 'active');
  return ends ? data.revokeFamilyLink(parentUid, studentUid) : data.restoreFamilyLink(parentUid, studentUid);
}

function rowView(page: Portal, link: Row<FamilyLink>) {
  const { parentKey, studentKey } = pairOf(page, link);
  const [parent, student] = [parentKey, studentKey].map((key) =>
    key.startsWith('u:') ? page.personName(key.slice(2)) || key.slice(2) : nameOfKey(page, key),
  );
  const isActive = link.status === 'active';
  const okText = isActive
    ? `Đã thu hồi liên kết ${parent} — ${student}. Không xóa cứng.`
    : `Đã khôi phục liên kết ${parent} — ${student}.`;
  return {
    pair: `${parent} → ${student}`,
    status: link.status || '—',
    tone: isActive ? 'plain' : 'warn',
    action: isActive ? 'Thu hồi' : 'Khôi phục',
    change: () =>
      write(
        page,
        (data) => setStatus(data, link, isActive),
        okText,
        'Không đổi được liên kết. Kiểm tra quyền admin.',
        async (data) => {
          const news = await linkNews(data, link, isActive ? 'ended' : 'active');
          for (const { link: stored } of news)
            linkPages(page).patchRows((row) => (row.id === stored.id ? stored : row));
          return news;
        },
      ),
  };
}

/** Whoever is chosen stays offered while the list is searched for another. */
function choiceOf(page: Portal, role: 'ph' | 'hv', name: 'famNewParent' | 'famNewStudent') {
  const list = candidates[role](page);
  const chosen = page.nguoiDung(page.state[name]);
  const isListed = list.rows.some(({ uid }) => uid === chosen?.uid);
  return {
    ...bound(page, name),
    search: list.fields.q,
    options: [...(chosen && !isListed ? [chosen] : []), ...list.rows].map((account) => ({
      uid: account.uid,
      label: joined(globalThis.OEPeople?.tenHienThi(account), account.name && account.email),
    })),
  };
}

function metaLine(page: Portal): string {
  const { answer, rows, pageNo, busy, error } = linkPages(page);
  if (!answer) return error || !page.isAdminNow() ? '' : 'Đang tải danh sách liên kết…';
  const total = answer.total !== null && `tổng ${answer.total} liên kết`;
  return joined(`Trang ${pageNo}`, `${rows.length} liên kết trên trang`, total, busy && 'đang tải…');
}

export function bindings(page: Portal) {
  const list = linkPages(page);
  const [parents, learners] = [candidates.ph(page), candidates.hv(page)];
  return {
    familyLinks: {
      list,
      notice: page.state.famLinksNotice,
      parent: choiceOf(page, 'ph', 'famNewParent'),
      student: choiceOf(page, 'hv', 'famNewStudent'),
      choiceError: parents.error || learners.error,
      retryChoices: () => Promise.all([parents.reload(), learners.reload()]),
      busy: page.state.familyBusy,
      create: () => create(page),
      meta: metaLine(page),
      rows: list.rows.map((link) => rowView(page, link)),
      isPaged: list.pageNo > 1 || list.hasMore,
    },
  };
}
