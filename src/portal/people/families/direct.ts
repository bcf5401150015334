/** All links, on the roles page. Here an administrator writes them directly, without proposal and approval. */
import { linkSides } from '../../../common/centre/link-sides';
import type { Change } from '../../../common/edits';
import { toldApart } from '../../../common/lists';
import type { DataOperations, FamilyKey, Row } from '../../../provider/contract';
import type { FamilyLink } from '../../../records';
import { bound } from '../../kit/form';
import { reasonOf, tellsAll } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Pages, Portal } from '../../portal';
import { joined } from '../directory/table';
import { candidates, linkPages } from './lists';
import { linkNews, nameOfKey, sidesOf } from './rows';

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
    failed: (error) => refuse(page, tellsAll(error) ? reasonOf(error, failure) : failure),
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

/** By their keys: several families may have a mother and a child of the same names. */
function namesOf(page: Portal, links: readonly Row<FamilyLink>[]): ReadonlyMap<FamilyKey, string> {
  const people = sidesOf(links).map((key) => {
    const uid = key.startsWith('u:') ? key.slice(2) : '';
    return { key, name: uid ? page.personName(uid) || uid : nameOfKey(page, key) };
  });
  return new Map(toldApart(people).map(({ key, name }) => [key, name]));
}

function rowView(page: Portal, link: Row<FamilyLink>, names: ReadonlyMap<FamilyKey, string>) {
  const { parent: parentKey, student: studentKey } = linkSides(link);
  const [parent, student] = [names.get(parentKey), names.get(studentKey)];
  const isActive = link.status === 'active';
  const okText = isActive
    ? `Đã thu hồi liên kết ${parent} — ${student}. Không xóa cứng.`
    : `Đã khôi phục liên kết ${parent} — ${student}.`;
  return {
    id: link.id,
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
  const names = namesOf(page, list.rows);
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
      rows: list.rows.map((link) => rowView(page, link, names)),
      isPaged: list.pageNo > 1 || list.hasMore,
    },
  };
}
