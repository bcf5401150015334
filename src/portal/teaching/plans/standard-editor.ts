/** What every class of a programme teaches in one lesson, unless it has a plan of its own. */
import { text } from '../../../common/text';
import type { CatalogSession } from '../../../curriculum-tables';
import type { ProgramId } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { form } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf, refusalOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { isRunning, save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { type Choice, sourceChanges, sourceChoice, untouched } from './source-choice';
import { refuseLong } from './text-limit';

interface State {
  readonly stdBusy: boolean;
  readonly stdNotice: Notice | null;
  readonly stdLinks: Choice;
}

export const state: State = { stdBusy: false, stdNotice: null, stdLinks: untouched };

interface Lesson {
  readonly programId: ProgramId;
  readonly row: CatalogSession;
  /** Null for a supplementary lesson. */
  readonly sessionNo: number | null;
}

interface Fields {
  _stdCtx: Lesson | null;
}

export const fields: Fields = { _stdCtx: null };

const placeOf = ({ programId, sessionNo }: Lesson) => `${programId} / buổi ${sessionNo ?? 'bổ trợ'}`;

export const dialogs: Dialogs<'stdEdit'> = {
  stdEdit: {
    title: 'Sửa nội dung chuẩn của khóa',
    lead: ({ _stdCtx: lesson }) =>
      lesson ? `Chuẩn khóa ${placeOf(lesson)} — áp cho mọi lớp ${lesson.programId} đang dùng chuẩn` : '',
    size: 'l',
    kicker: 'Học liệu',
    closed: () => ({ stdPickPid: '' }),
  },
};

export const shows = opens('stdEdit');

const standardForm = form({
  sb: 'oe-std-sb',
  note: 'oe-std-note',
  hw: 'oe-std-hw',
  esl: 'oe-std-esl',
  qa: 'oe-std-qa',
});

const stdLoad = keyedLoad({
  async ask(data, { programId, row }: Lesson) {
    const [standard, materials] = await Promise.all([
      data.getSessionStandardAdmin(programId, text(row.id)),
      data.listProgramStaffMaterials(programId),
    ]);
    const rules = globalThis.OESessionContent;
    return {
      exists: standard?.exists === true,
      draft: rules?.standardDraft(standard, row),
      // One class's documents must never spread to all, whatever the provider offers.
      pool: materials.filter((material) => rules?.stdPickable(material, programId)),
    };
  },
  failure: (error) =>
    `Chưa tải được bản chuẩn: ${reasonOf(error, 'lỗi không rõ').replace(/\.$/, '')}. Chưa lưu gì.`,
  // After a lost answer it is read again under what was typed.
  done: (page, { draft }) => page.forceUpdate(() => page.hasDialogInput() || standardForm.fill(draft)),
});

const stdDraftLinks = (page: Portal) =>
  page.state.stdLinks.ids ?? stdLoad(page).answer?.draft?.staffLinks ?? [];

export const methods = {
  openStdEdit(this: Portal, programId: ProgramId, row: CatalogSession): void {
    if (!this.isAdminNow()) return;
    this._stdCtx = { programId, row, sessionNo: /^\d+$/.test(text(row.no)) ? Number(row.no) : null };
    stdLoad(this).forget();
    stdLoad(this).want(this._stdCtx);
    this.setState({ stdNotice: null, stdLinks: untouched });
    this.openModal('stdEdit');
  },

  async saveStd(this: Portal): Promise<void> {
    const lesson = this._stdCtx;
    if (!lesson || !stdLoad(this).answer) return;
    const { programId, sessionNo, row } = lesson;
    const sessionId = text(row.id);
    const shown = stdLoad(this).answer?.draft?.staffLinks ?? [];
    await save(this, {
      busy: 'stdBusy',
      content: {
        programId,
        sessionId,
        sessionNo,
        content: standardForm.read(),
        staffLinks: stdDraftLinks(this),
      },
      changes: async (data, said) => {
        const stored = await data.getSessionStandardAdmin(programId, sessionId);
        const now = globalThis.OESessionContent?.standardDraft(stored, row);
        return [
          ...standardForm.changes(said.content, { ...now }),
          ...sourceChanges(this, now?.staffLinks ?? [], shown, said.staffLinks),
        ];
      },
      ask: (data, standard) => {
        this.setState({ stdNotice: null });
        refuseLong(standard.content);
        return data.saveSessionStandard(standard);
      },
      done: ({ links = 0 }) => {
        this.dropSessionContent();
        if (!shows(this)) return;
        this.markClean();
        this.openStdPick(
          programId,
          `Đã lưu nội dung chuẩn ${placeOf(lesson)} (${links} nguồn chuẩn). Lớp đang dùng chuẩn thấy bản mới; lớp có bản riêng giữ nguyên.`,
        );
      },
      failed: (error) =>
        this.setState({
          stdNotice: notice(refusalOf(error, 'Chưa lưu được', 'lỗi không rõ'), 'danger'),
        }),
      reread: () => shows(this) && stdLoad(this).reload(),
    });
  },
};

function backToPicker(page: Portal, programId: ProgramId): void {
  if (isRunning(page, 'stdBusy')) return;
  const refusal = 'Đang có thay đổi chưa lưu. Bấm “Lưu nội dung chuẩn”, hoặc “Hủy” để bỏ thay đổi.';
  if (page.hasDialogInput()) page.setState({ stdNotice: notice(refusal, 'danger') });
  else page.openStdPick(programId);
}

export function bindings(page: Portal) {
  const { stdNotice, stdBusy: busy, stdLinks: choice } = page.state;
  const programId = text(page._stdCtx?.programId);
  const read = stdLoad(page);
  const pool = read.answer?.pool ?? [];
  return {
    standardEditor: {
      programId,
      read,
      isUnread: read.answer === null,
      isNew: read.answer?.exists === false,
      sources: sourceChoice(page, {
        pool,
        chosen: stdDraftLinks(page),
        choice,
        change: (stdLinks) => page.setState({ stdLinks }),
        scopeOf: () => `cấp khóa ${programId}`,
        stray:
          'Không còn là tài liệu nội bộ dùng chung hợp lệ (đã lưu trữ, gắn lớp hoặc bị xoá) — bỏ trước khi lưu',
      }),
      none:
        pool.length > 0
          ? 'Không có tài liệu nội bộ dùng chung nào khớp.'
          : 'Khóa này chưa có tài liệu nội bộ dùng chung trong kho. Nguồn riêng vẫn gắn được ở từng lớp.',
      notice: stdNotice,
      busy,
      back: () => backToPicker(page, programId),
      save: () => page.saveStd(),
    },
  };
}
