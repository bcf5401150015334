/** The lessons of a programme, for an administrator who keeps their standards. */

import { isRecord } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { ProgramId } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { onValue } from '../../kit/form';
import { pageOf } from '../../kit/held-pages';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import type { Dialogs, Portal } from '../../portal';

interface State {
  /** Also while one of its lessons is being edited. */
  readonly stdPickPid: ProgramId;
  readonly stdPickQ: string;
  readonly stdPickPage: number;
  readonly stdPickNotice: Notice | null;
}

export const state: State = { stdPickPid: '', stdPickQ: '', stdPickPage: 0, stdPickNotice: null };

export const dialogs: Dialogs<'stdPick'> = {
  stdPick: {
    title: 'Nội dung chuẩn của khóa',
    lead: (page) => `${page.progName(page.state.stdPickPid)} — chọn buổi`,
    size: 'm',
    kicker: 'Học liệu',
    tone: 'info',
    closed: () => state,
  },
};

export const shows = opens('stdPick');

/** The lessons that have a standard. A host's provider may answer the records in place of their ids. */
const stdHave = keyedLoad({
  async ask(data, programId: ProgramId) {
    const rows: readonly unknown[] = await data.listSessionStandards(programId);
    return rows.map((row) => text(isRecord(row) ? (row.sessionId ?? row.id) : row));
  },
  failure: (error) => `Chưa tải được danh sách bản chuẩn: ${reasonOf(error, 'lỗi không rõ')}`,
});

export const methods = {
  openStdPick(this: Portal, programId: ProgramId, news = ''): void {
    if (!this.isAdminNow()) return;
    stdHave(this).forget();
    stdHave(this).want(programId);
    this.setState({ ...state, stdPickPid: programId, stdPickNotice: news ? notice(news) : null });
    this.openModal('stdPick');
  },
};

export function bindings(page: Portal) {
  const { stdPickPid: programId, stdPickQ, stdPickPage, stdPickNotice } = page.state;
  const have = stdHave(page);
  const lessons = globalThis.OESessions?.rowsForProgram(programId) ?? [];
  const query = stdPickQ.trim().toLowerCase();
  const hits = lessons.filter(({ no, unit, sb }) =>
    [no, unit, sb].map(text).join(' ').toLowerCase().includes(query),
  );
  const shown = pageOf(hits, 10, stdPickPage, (place) => page.setState({ stdPickPage: place }));
  const catalog = page.catalogBanner();
  const none = lessons.length > 0 ? 'Không có buổi nào khớp.' : 'Khóa này chưa có danh mục buổi.';
  return {
    standardPicker: {
      notice: stdPickNotice,
      have,
      catalog,
      search: {
        value: stdPickQ,
        change: onValue((typed) => page.setState({ stdPickQ: typed, stdPickPage: 0 })),
      },
      shown,
      hits: hits.length,
      none: hits.length > 0 || catalog.loading || catalog.error ? '' : none,
      rows: shown.rows.map((lesson) => {
        const hasStandard = have.answer?.includes(text(lesson.id));
        return {
          id: lesson.id,
          title: dotted(page.sessionItemLabel(lesson.no), lesson.unit),
          meta: text(lesson.sb).replace(/\s+/g, ' ').slice(0, 120),
          tag: have.loading ? 'Đang kiểm…' : hasStandard ? 'Đã có bản chuẩn' : 'Theo danh mục',
          tone: hasStandard ? 'ok' : 'plain',
          edit: () => page.openStdEdit(programId, lesson),
        };
      }),
    },
  };
}
