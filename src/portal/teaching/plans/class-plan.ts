/** An administrator gives one class its own texts, or its own staff sources, for the open lesson. */
import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { SessionPlanInput } from '../../../provider/contract';
import type { Material, SessionPlan } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { form } from '../../kit/form';
import { refusalOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Dialog, Dialogs, Portal } from '../../portal';
import { layersOf, sessPlanLoad } from '../content/layers';
import { type Choice, sourceChanges, sourceChoice, untouched } from './source-choice';
import { refuseLong } from './text-limit';

interface State {
  readonly sessPlanBusy: boolean;
  readonly sessPlanNotice: Notice | null;
  /** The texts stand in their fields, which happens once the stored plan is known. */
  readonly sessPlanFilled: boolean;
  readonly sessLinks: Choice;
}

export const state: State = {
  sessPlanBusy: false,
  sessPlanNotice: null,
  sessPlanFilled: false,
  sessLinks: untouched,
};

interface Fields {
  /** The lesson that the dialog was opened for. */
  _planCtx:
    | (Pick<SessionPlanInput, 'classId' | 'sessionId' | 'sessionNo' | 'programId'> & {
        readonly label: string;
      })
    | null;
}

export const fields: Fields = { _planCtx: null };

const heading: Omit<Dialog, 'title'> = {
  lead: ({ _planCtx }) => text(_planCtx?.label),
  size: 'm',
  kicker: 'Học liệu',
};

export const dialogs: Dialogs<'sessPlan' | 'sessLinks'> = {
  sessPlan: { title: 'Sửa nội dung đào tạo', ...heading },
  sessLinks: { title: 'Nguồn riêng GV của buổi', ...heading },
};

export const shows = opens('sessPlan', 'sessLinks');

const planForm = form({
  sb: 'oe-plan-sb',
  note: 'oe-plan-note',
  hw: 'oe-plan-hw',
  esl: 'oe-plan-esl',
  qa: 'oe-plan-qa',
});

/** What one save changes. */
interface Change {
  readonly mode?: SessionPlan['mode'];
  readonly texts?: ReturnType<typeof planForm.read>;
  readonly sources?: readonly Material['id'][];
}

const sourcesOf = (plan: Partial<SessionPlan> | null | undefined): Material['id'][] =>
  filled(plan?.staffLinks).map(({ materialId }) => materialId);

function linkTo(page: Portal, materialId: Material['id'], plan: Partial<SessionPlan> | null) {
  const stored = filled(plan?.staffLinks).find((link) => link.materialId === materialId);
  if (stored) return stored;
  const material = page.state.fbMaterials?.find(({ id }) => id === materialId);
  return { materialId, title: material ? page.matTitle(material) : '', kind: text(material?.kind) };
}

export const methods = {
  openSessPlan(this: Portal): void {
    open(this, 'sessPlan', 'oe-plan-edit');
  },

  openSessLinks(this: Portal): void {
    open(this, 'sessLinks', 'oe-sess-links-edit');
  },

  /** The record is replaced whole: what the dialog does not show stays as it is stored by now. */
  async writeSessionPlan(this: Portal, change: Change, done: string): Promise<void> {
    const context = this._planCtx;
    const read = sessPlanLoad(this).answer;
    const tell = (sessPlanNotice: Notice | null) => this.setState({ sessPlanNotice });
    if (!context) return;
    if (!read) return tell(notice('Chưa tải xong bản riêng của lớp — không lưu để tránh ghi đè.', 'danger'));
    const { label: _, ...lesson } = context;
    const { content } = layersOf(this);
    const rules = globalThis.OESessionContent;
    let { plan } = read;
    await save(this, {
      busy: 'sessPlanBusy',
      content: { lesson, change },
      changes: async (data, { change: { mode, sources } }) => {
        plan = await data.getSessionPlan(lesson.classId, lesson.sessionId);
        if (sources) return sourceChanges(this, sourcesOf(plan), sourcesOf(read.plan), sources);
        const isInUse = plan?.mode === 'custom';
        return [
          ...planForm.changes(planForm.read(), { ...rules?.classDraft(plan, content) }),
          ...([read.plan?.mode, mode].some((known) => (known === 'custom') === isInUse)
            ? []
            : [{ label: 'Đang dùng', stored: isInUse ? 'bản riêng lớp' : 'nội dung chuẩn' }]),
        ];
      },
      ask: (data, { change: { mode, texts, sources } }) => {
        tell(null);
        refuseLong(texts ?? {});
        return data.saveSessionPlan({
          ...lesson,
          mode: mode ?? plan?.mode ?? 'standard',
          custom: texts ?? plan?.custom ?? {},
          hasCustom: texts !== undefined || rules?.planHasCustom(plan),
          staffLinks: sources?.map((id) => linkTo(this, id, plan)) ?? plan?.staffLinks ?? [],
        });
      },
      done: () => {
        if (this._planCtx !== context || !shows(this)) return;
        this.setState({ gvSessMatNotice: notice(done) });
        this.closeModal('done');
      },
      failed: (error) => tell(notice(refusalOf(error, 'Chưa lưu được', 'lỗi không rõ'), 'danger')),
      reread: sessPlanLoad(this).reload,
    });
  },
};

function open(page: Portal, kind: 'sessPlan' | 'sessLinks', openerId: string): void {
  const { classId, programId, sessionNo, lesson } = layersOf(page);
  if (!page.isAdminNow() || !lesson.id) return;
  const label = `Riêng lớp ${classId} / buổi ${sessionNo ?? 'bổ trợ'}`;
  page._planCtx = { classId, sessionId: lesson.id, sessionNo, programId, label };
  page.setState({ sessPlanNotice: null, sessPlanFilled: false, sessLinks: untouched });
  page.openModal(kind, undefined, openerId);
}

export function updated(page: Portal): void {
  if (page.state.modal !== 'sessPlan' || page.state.sessPlanFilled) return;
  const { plan, content, legacy, isReady } = layersOf(page);
  if (!isReady || !legacy || !sessPlanLoad(page).answer) return;
  planForm.fill(globalThis.OESessionContent?.classDraft(plan, content));
  page.setState({ sessPlanFilled: true });
}

export function bindings(page: Portal) {
  const { modal, sessPlanNotice, sessPlanBusy: busy } = page.state;
  const read = sessPlanLoad(page);
  return {
    classPlan: {
      label: text(page._planCtx?.label),
      loading: read.loading,
      error: read.error && `Chưa tải được bản riêng của lớp: ${read.error}`,
      retry: read.reload,
      notice: sessPlanNotice,
      busy,
      texts: modal === 'sessPlan' ? textsOf(page) : null,
      links: modal === 'sessLinks' ? linksOf(page) : null,
    },
  };
}

function textsOf(page: Portal) {
  const { sessPlanFilled, sessPlanBusy } = page.state;
  const plan = sessPlanLoad(page).answer?.plan;
  const isCustom = plan?.mode === 'custom';
  const ofPlan = isCustom
    ? 'Đang dùng bản riêng lớp.'
    : 'Đang dùng nội dung chuẩn; bản riêng lớp vẫn được giữ.';
  /** It stores none of the texts, so what was typed would go with the dialog. */
  const use = (mode: SessionPlan['mode'], done: string) =>
    page.leaveForm(() => page.writeSessionPlan({ mode }, done));
  return {
    mode: plan
      ? ofPlan
      : 'Buổi này đang dùng nội dung chuẩn của khóa. Lưu sẽ tạo bản riêng cho lớp này — lớp khác cùng khóa không đổi.',
    isUnread: !sessPlanFilled,
    isOff: sessPlanBusy || !sessPlanFilled,
    canUseStandard: isCustom,
    canUseCustom: !isCustom && Boolean(globalThis.OESessionContent?.planHasCustom(plan)),
    useStandard: () =>
      use(
        'standard',
        'Đã dùng lại nội dung chuẩn của khóa cho buổi này. Bản riêng lớp vẫn giữ — mở “Sửa nội dung đào tạo” để dùng lại.',
      ),
    useCustom: () => use('custom', 'Đã dùng lại bản riêng lớp cho buổi này.'),
    save: () =>
      sessPlanFilled &&
      page.writeSessionPlan(
        { mode: 'custom', texts: planForm.read() },
        `Đã lưu nội dung đào tạo riêng lớp ${page._planCtx?.classId} cho buổi này. Nhật ký và bài đã giao không đổi.`,
      ),
  };
}

function linksOf(page: Portal) {
  const { fbMaterials, sessLinks: choice } = page.state;
  const read = sessPlanLoad(page).answer;
  const sources = choice.ids ?? sourcesOf(read?.plan);
  const pool = filled(fbMaterials).filter(
    ({ classId, visibility, archived }) =>
      classId === page._planCtx?.classId && visibility === 'teacher' && !archived,
  );
  return {
    isRead: read !== null && fbMaterials !== null,
    sources: sourceChoice(page, {
      pool,
      chosen: sources,
      choice,
      change: (sessLinks) => page.setState({ sessLinks }),
      scopeOf: ({ sessionNo }) => (sessionNo ? `buổi ${sessionNo}` : 'chưa gắn buổi'),
      stray: 'Không còn là tài liệu nội bộ của lớp — bỏ trước khi lưu',
    }),
    none:
      pool.length > 0
        ? 'Không có tài liệu nội bộ nào khớp.'
        : 'Lớp chưa có tài liệu nội bộ (giáo án, đáp án, mẫu) trong kho.',
    save: () =>
      page.writeSessionPlan(
        { sources },
        `Đã lưu nguồn riêng GV (${sources.length}) cho buổi này. Bỏ liên kết không xoá tệp.`,
      ),
  };
}
