/**
 * One programme's materials, session by session. It keeps apart what the catalogue names, what the source library
 * holds, what is a record here and what is published. Each view is a file beside this one.
 */
import type { Change } from '../../../common/edits';
import { entryOf } from '../../../common/record';
import type { DataOperations } from '../../../provider/contract';
import type { Material, ProgramId } from '../../../records';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Dialogs, Patch, Portal } from '../../portal';
import { course, type View } from './records';

interface State {
  readonly r4View: View;
  readonly r4Pid: ProgramId;
  /** The session that was opened; 0 for none. */
  readonly r4No: number;
  readonly r4MatId: Material['id'];
  readonly r4Notice: Notice | null;
  readonly r4Write: boolean;
}

export const state: State = {
  r4View: 'prog',
  r4Pid: '',
  r4No: 0,
  r4MatId: '',
  r4Notice: null,
  r4Write: false,
};

const titles = {
  mat: 'Chi tiết tài liệu',
  pub: 'Kiểm người nhận trước khi phát hành',
  map: 'Gắn nguồn từ kho vào buổi',
};
const leads = {
  pub: 'Xem ai sẽ nhận trước khi ghi. Giáo án, đáp án không bao giờ tới học viên / phụ huynh.',
  map: 'Tạo bản nháp cấp khóa chưa có tệp, hoặc gắn thêm buổi cho bản có sẵn. Không tải tệp tự động.',
};

export const dialogs: Dialogs<'r4'> = {
  r4: {
    title: (page) =>
      entryOf(titles, page.state.r4View) ?? `Học liệu theo buổi · ${page.progName(page.state.r4Pid)}`,
    lead: ({ state: { r4View } }) =>
      entryOf(leads, r4View) ??
      'Mục lục, nguồn trong kho, bản ghi web và trạng thái phát hành — tách riêng từng cột.',
    size: 'l',
    kicker: 'Học liệu',
  },
};

export const shows = (page: Portal): boolean => page.state.modal === 'r4';

export const methods = {
  r4Open(this: Portal, r4Pid: ProgramId, r4View: View = 'prog', patch?: Patch): void {
    if (!r4Pid) return;
    this.setState({ r4Pid, r4View, r4No: 0, r4Notice: null, ...this.r4FreshCourse(), ...patch });
    if (!shows(this)) this.openModal('r4');
    course(this).renew(r4Pid);
  },

  /** Of one programme, or with no id of all. The curriculum cache keeps it. */
  async loadR4Cov(this: Portal, programId: ProgramId): Promise<void> {
    if (programId && globalThis.OE_R4_COVERAGE?.programs[programId]) return;
    const user = this.signedUser();
    const ensureAux = globalThis.OECatalog?.ensureAux;
    if (!ensureAux || !user) throw new Error('Chưa nối được giáo trình.');
    const { error } = await ensureAux(globalThis, {
      call: this.catalogCall,
      user,
      part: 'r4Coverage',
      programId,
    });
    if (error) throw new Error(error);
    if (!globalThis.OE_R4_COVERAGE) throw new Error('Không tải được dữ liệu mục lục / độ phủ. Bấm Tải lại.');
  },

  r4Go(this: Portal, r4View: View, patch?: Patch): void {
    this.markClean();
    this.setState({ r4View, r4Notice: null, ...patch }, () => {
      document.getElementById('oe-modal-body')?.scrollTo({ top: 0, behavior: 'instant' });
      // The button that led here has gone with its view.
      (document.getElementById('oe-r4-back') ?? document.getElementById('oe-modal-close'))?.focus();
    });
  },

  r4Refuse(this: Portal, reason: string): void {
    this.setState({ r4Notice: notice(reason, 'danger') });
  },

  /**
   * One write at a time, and the programme is read back however it went. Answers null after a failure, and when the
   * view that asked is no longer open: a late answer must not lead anybody away from what they are doing now.
   */
  async r4Write<Answer>(
    this: Portal,
    ask: (data: DataOperations) => Promise<Answer>,
    outcome: (answer: Answer) => string,
    changes?: (data: DataOperations) => Promise<readonly Change[]>,
  ): Promise<Answer | null> {
    const place = () => [shows(this), this.state.r4View, this.state.r4Pid, this.state.r4MatId].join();
    const askedAt = place();
    const isTyped = this.hasDialogInput();
    let written: Answer | null = null;
    const tell = (said: Notice) => {
      this.setState({ r4Notice: said });
      if (!shows(this)) this.tellStore(said.text, said.tone);
      return course(this).reload();
    };
    await save(this, {
      busy: 'r4Write',
      inBackground: true,
      content: null,
      ...(changes && { changes }),
      ask: (data) => {
        this.setState({ r4Notice: null });
        this.markClean();
        return ask(data);
      },
      done: (answer) => {
        written = answer;
        if (this.state.page === 'adminMaterials') this.loadMaterials('');
        this.r4ReadHistory();
        return tell(notice(outcome(answer)));
      },
      failed: (error) => {
        if (isTyped && place() === askedAt) this.markEdited();
        return tell(notice(reasonOf(error, 'Không lưu được. Thử lại.'), 'danger'));
      },
    });
    return place() === askedAt ? written : null;
  },
};

function wayBack(page: Portal): { readonly label: string; readonly to: View } | null {
  const { r4View, r4Pid, r4No, r4MapFrom } = page.state;
  if (r4View === 'prog') return null;
  if (r4View === 'pub' || r4View === 'map')
    return { label: 'Quay lại', to: r4View === 'pub' ? 'mat' : r4MapFrom };
  return r4View === 'mat' && r4No
    ? { label: `Buổi ${r4No}`, to: 'sess' }
    : { label: page.progName(r4Pid), to: 'prog' };
}

export function bindings(page: Portal) {
  const { answer, loading, error, reload } = course(page);
  const back = wayBack(page);
  return {
    coverageDialog: {
      back: back && {
        label: back.label,
        go: () => page.leaveForm(() => page.r4Go(back.to, back.to === 'prog' ? { r4No: 0 } : {})),
      },
      notice: page.state.r4Notice,
      error,
      reload: () => {
        // The curriculum cache keeps a failure until it is told to try again.
        page.retryCatalog();
        return reload();
      },
      loading,
      isCapped: answer?.capped === true,
    },
  };
}
