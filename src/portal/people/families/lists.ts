/** Whom a link can be made to, and all links page by page. */
import { reasonOf } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import { countOrNone, readFailure } from '../directory/table';
import { recordIdsOf, sidesOf, uidsOf } from './rows';

/** A search looks among the people records too: the one that is meant may lie beyond the loaded pages. */
function candidatesOf(role: 'ph' | 'hv') {
  return pagedList({
    filters: { q: '' },
    async ask(data, { q }) {
      const [{ rows }, records] = await Promise.all([
        q ? data.searchUsersPage({ q, role, limit: 25 }) : data.listUsersPage({ role, limit: 25 }),
        q ? data.searchPeoplePage({ q, kind: role, limit: 25 }) : null,
      ]);
      return { rows, records: records?.rows };
    },
    failure: readFailure,
    done(page, { rows, records }) {
      page.ghiNhoNguoiDung(rows);
      if (records) page.nhoHoSo(records);
    },
    delayMs: 280,
  });
}

export const candidates = { ph: candidatesOf('ph'), hv: candidatesOf('hv') };

export const linkPages = pagedList({
  filters: {},
  async ask(data, _, cursor) {
    const [links, total] = await Promise.all([
      data.listFamilyLinksPage({ limit: 25, cursor }),
      countOrNone(data.countFamilyLinks({})),
    ]);
    return { ...links, total };
  },
  failure: (error) => reasonOf(error, 'Chưa tải được danh sách liên kết.'),
  done(page, { rows }) {
    page.canTenNguoiDung(uidsOf(sidesOf(rows)));
    page.ensurePeople(recordIdsOf(sidesOf(rows)));
  },
  watch: ['_req'],
});
