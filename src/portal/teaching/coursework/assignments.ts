/** The class's assignments, and the form that writes one. A new one is always a draft; publishing is a step of its own. */

import { filled } from '../../../common/record';
import { dotted } from '../../../common/words';
import type { DataOperations, ListedAssignment } from '../../../provider/contract';
import type { Assignment } from '../../../records';
import type { Question } from '../../frame/dialog/dialog';
import { form } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { isRunning, save } from '../../kit/save';
import type { Dialogs, Pages, Portal } from '../../portal';
import { showsSamples } from '../class-context';

interface State {
  /** Empty for a new one. */
  readonly asgEditId: Assignment['id'];
  readonly asgNotice: Notice | null;
  /** Also while a grade is saved. */
  readonly asgBusy: boolean;
}

export const state: State = { asgEditId: '', asgNotice: null, asgBusy: false };

export const pages: Pages = ['gvClass'];

export const dialogs: Dialogs<'asg'> = {
  asg: {
    title: 'Giao bài',
    lead: 'Tiêu đề, hướng dẫn, hạn nộp và thang điểm. Lưu nháp trước khi phát hành.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
};

const beforeNewAssignment: Question = {
  title: 'Bỏ bài đang soạn?',
  text: 'Bài giao đang soạn có thay đổi chưa lưu. Làm bài mới sẽ xóa các thay đổi này.',
  keep: 'Tiếp tục sửa',
  discard: 'Bỏ và soạn bài mới',
  agreed: (page) => page.clearAsgNow(),
};

const assignmentForm = form({
  title: 'oe-asg-title',
  instructions: 'oe-asg-instructions',
  sessionNo: 'oe-asg-session',
  dueAt: 'oe-asg-due',
  maxScore: 'oe-asg-max',
  rubric: 'oe-asg-rubric',
  materialId: 'oe-asg-material',
});

function applyAssignmentForm(row?: ListedAssignment): void {
  assignmentForm.fill({ ...row, dueAt: localTime(row?.dueAtMs), maxScore: row?.maxScore ?? 10 });
}

/** As a field for date and time holds it. */
function localTime(ms: number | null | undefined): string {
  const time = new Date(ms ?? Number.NaN);
  if (Number.isNaN(time.getTime())) return '';
  return new Date(time.getTime() - time.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}

function openForm(page: Portal, openerId: string, row?: ListedAssignment): void {
  page.setState({ asgEditId: row?.id ?? '', asgNotice: null });
  page.openModal('asg', () => applyAssignmentForm(row), openerId);
}

export const methods = {
  async saveAsg(this: Portal): Promise<void> {
    const typed = assignmentForm.read();
    const { asgEditId: id, gvClass: classId, fbAssignments } = this.state;
    // A save keeps the status, so the class reads the change at once.
    const isPublished = fbAssignments?.some((row) => row.id === id && row.status === 'published');
    await write(this, {
      ask: (data) => data.saveAssignment({ ...typed, id, classId }),
      done: isPublished
        ? 'Đã lưu. Bài đã giao nên học viên thấy ngay bản vừa sửa.'
        : 'Đã lưu nháp. Phát hành khi hướng dẫn đã đủ.',
      failure: 'Không lưu được bài. Thử lại sau ít phút, nếu vẫn lỗi báo quản trị.',
      after: (saved) => {
        this.setState({ asgEditId: saved.id });
        if (this.state.modal === 'asg' && assignmentForm.holds(typed)) this.markClean();
      },
    });
  },

  /** Publishes what is stored, not what was typed since. */
  async publishAsg(this: Portal): Promise<void> {
    const { asgEditId: id } = this.state;
    if (!id) return this.setState({ asgNotice: notice('Lưu nháp trước khi phát hành.', 'warn') });
    await write(this, {
      ask: (data) => data.publishAssignment(id, true),
      done: 'Đã giao bài. Học viên lớp mình thấy bài này.',
      failure: 'Không phát hành được.',
    });
  },

  async unpublishAsg(this: Portal): Promise<void> {
    const { asgEditId: id } = this.state;
    if (!id) return;
    await write(this, {
      ask: (data) => data.publishAssignment(id, false),
      done: 'Đã thu về nháp. Học viên không còn thấy bài mới.',
      failure: 'Không thu được.',
    });
  },

  clearAsg(this: Portal): void {
    if (isRunning(this, 'asgBusy'))
      this.setState({ modalBusyNote: 'Đang lưu — chờ xong rồi mới soạn bài mới.' });
    else if (this.hasDialogInput()) this.askDiscard(beforeNewAssignment);
    else this.clearAsgNow();
  },

  clearAsgNow(this: Portal): void {
    this.setState({ asgEditId: '', asgNotice: null }, () => {
      applyAssignmentForm();
      this.markClean();
      document.getElementById('oe-asg-title')?.focus();
    });
  },
};

interface Write<Answer> {
  readonly ask: (data: DataOperations) => Promise<Answer>;
  readonly done: string;
  readonly failure: string;
  readonly after?: (answer: Answer) => void;
}

function write<Answer>(page: Portal, { ask, done, failure, after }: Write<Answer>): Promise<boolean> {
  const classId = page.state.gvClass;
  const tell = (asgNotice: Notice | null) =>
    page.setState(({ gvClass }) => (gvClass === classId ? { asgNotice } : null));
  return save(page, {
    busy: 'asgBusy',
    content: null,
    ask: (data) => {
      tell(null);
      return ask(data);
    },
    done: (answer) => {
      if (page.state.gvClass !== classId) return;
      after?.(answer);
      tell(notice(done));
      page.loadClassWork(classId);
    },
    failed: (error) => tell(notice(reasonOf(error, failure), 'danger')),
  });
}

export function entered(page: Portal): void {
  page.setState({ asgNotice: null });
}

export function bindings(page: Portal) {
  const { fbAssignments, fbWorkClass, gvClass, modal, asgEditId, asgNotice, asgBusy: busy } = page.state;
  const held = fbWorkClass === gvClass ? fbAssignments : null;
  const status = page.workStatus();
  return {
    classAssignments: {
      ...status,
      loading: status.loading && !showsSamples(page),
      notice: modal === 'asg' ? null : asgNotice,
      isEmpty: held?.length === 0,
      rows: filled(held).map((row) => rowOf(page, row)),
      add: () => openForm(page, 'oe-open-asg'),
    },
    assignmentDialog:
      modal === 'asg'
        ? {
            notice: asgNotice,
            materials: materialChoices(page),
            busy,
            cannotUnpublish: busy || !asgEditId,
            clear: () => page.clearAsg(),
            unpublish: () => page.unpublishAsg(),
            save: () => page.saveAsg(),
            publish: () => page.publishAsg(),
          }
        : null,
  };
}

function rowOf(page: Portal, row: ListedAssignment) {
  const { id, title, status, maxScore, dueAtMs, sessionNo } = row;
  return {
    id,
    title: page.matTitle({ title }),
    state: status === 'published' ? 'Đã giao' : 'Nháp',
    tone: status === 'published' ? 'ok' : 'warn',
    meta: dotted(
      maxScore && `Thang ${maxScore}`,
      globalThis.OEAssignOps?.dueLabel(dueAtMs),
      sessionNo && `Buổi ${sessionNo}`,
    ),
    edit: () => openForm(page, `oe-asg-edit-${id}`, row),
    grade: () => page.openAssignmentSubmissions(id, `oe-asg-grade-${id}`),
  };
}

/** The attached material stays a choice while the list lacks it, or the next save would take it off unasked. */
function materialChoices(page: Portal) {
  const { fbMaterials, fbAssignments, gvClass, asgEditId } = page.state;
  const choices = filled(fbMaterials)
    .filter(({ classId }) => classId === gvClass)
    .map((row) => ({ id: row.id, title: page.matTitle(row) }));
  const attached = fbAssignments?.find(({ id }) => id === asgEditId)?.materialId;
  const isListed = !attached || choices.some(({ id }) => id === attached);
  return isListed ? choices : [...choices, { id: attached, title: 'Học liệu đang gắn' }];
}
