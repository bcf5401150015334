import type { Activity, Course, CoursePlan } from '../../../provider/shared-demo/protocol';
import { type Attempt, attemptWithin, type Scope, wanted } from '../../lessons/parts/attempt';
import { elementIn } from '../../lessons/parts/elements';
import { type FocusMark, markFocus, restoreFocus } from '../../shell/focus';
import { patch } from '../../shell/patch';
import { type Html, html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { wholeSession } from '../catalogue';
import { runtime, shared, staffIdentity } from '../connection';
import { Modal, type Tone } from '../modal';
import { isAttachable, newPlan } from './plan';
import { type BuilderState, type OpenCourse, sessionOf } from './state';
import { builderView } from './view';

const quiet = { words: '', tone: '' } as const;

/** One person's work on the courses. It ends, with its dialogs and whatever it waits for, when somebody else signs in. */
export class Builder implements BuilderState, Scope {
  private readonly abort = new AbortController();
  private selecting: Attempt | undefined;
  /** The button whose action runs or ran last. */
  private pressed: FocusMark | undefined;
  readonly signal = this.abort.signal;
  readonly owner = staffIdentity();
  courses: readonly Course[] = [];
  course: OpenCourse | undefined;
  dirty = false;
  busy = false;
  courseQuery = '';
  lessonQuery = '';
  notice: BuilderState['notice'] = quiet;

  readonly still = (): boolean => !this.signal.aborted && this.owner === staffIdentity();

  end(): void {
    this.abort.abort();
  }

  /** Looked for each time: the shell replaces it with every paint of its own. */
  get root(): HTMLElement | null {
    return document.querySelector('[data-course-builder]');
  }

  /** For the actions whose buttons stand in a course's workspace. */
  get open(): OpenCourse {
    if (!this.course) throw new Error('Ngữ cảnh buổi đã thay đổi.');
    return this.course;
  }

  paint(): void {
    if (this.root && this.still()) patch(this.root, builderView(this).toString());
  }

  /** On a phone the line stands far below the button that was pressed. */
  status(words: string, tone: Tone = ''): void {
    this.notice = { words, tone };
    this.paint();
    if (words) this.root?.querySelector('.cb-status')?.scrollIntoView({ block: 'nearest' });
  }

  /** One action at a time, with every control disabled meanwhile. An action may answer where the focus goes. */
  async run(action: () => unknown): Promise<void> {
    if (this.busy || !this.root) return;
    this.pressed = markFocus(this.root);
    this.busy = true;
    this.notice = quiet;
    let outcome: unknown;
    try {
      outcome = action();
      this.paint();
      outcome = await outcome;
    } catch (error) {
      if (this.still()) this.status(messageOf(error), 'failure');
    }
    this.busy = false;
    this.paint();
    if (typeof outcome !== 'string') return this.refocus();
    const target = this.root?.querySelector<HTMLElement>(outcome);
    target?.focus();
    // A new activity's title is there to be typed over.
    if (target instanceof HTMLInputElement) target.select();
  }

  private refocus(): void {
    const { root } = this;
    if (!root || document.querySelector('dialog[open]')) return;
    restoreFocus(root, this.pressed);
    if (document.activeElement === document.body) root.querySelector('h2')?.focus({ preventScroll: true });
  }

  /** Brings the chosen session to the middle of its list, and leaves the page where it is. */
  revealLesson(): void {
    const button = this.root?.querySelector<HTMLElement>('.is-selected');
    const list = button?.parentElement;
    if (!button || !list) return;
    list.scrollTo({
      left: button.offsetLeft - (list.clientWidth - button.offsetWidth) / 2,
      top: button.offsetTop - (list.clientHeight - button.offsetHeight) / 2,
    });
  }

  modal(title: string, body: Html, heading: Html | string = title): Modal {
    const content = html`<div class="course-frame">
      <div class="viewer-head"><h2>${heading}</h2><button type="button" class="btn quiet" data-cb-close>Đóng</button></div>
      <div class="viewer-body">${body}</div>
    </div>`;
    const modal = new Modal('cb-modal', title, content);
    elementIn(modal.dialog, '[data-cb-close]', HTMLElement).addEventListener('click', () => modal.close());
    this.signal.addEventListener('abort', () => modal.remove(), { signal: modal.signal });
    modal.signal.addEventListener('abort', () => this.refocus());
    return modal;
  }

  edit(change: Partial<CoursePlan>): void {
    const course = this.open;
    course.plan = { ...course.plan, ...change };
    this.dirty = true;
    if (runtime().hasUnsavedChanges()) return;
    runtime().markDraft(() => {
      course.plan = course.saved;
      course.lost = undefined;
      this.dirty = false;
      this.notice = quiet;
      this.paint();
    });
  }

  activity(id: string): Activity | undefined {
    return this.open.plan.activities.find((activity) => activity.id === id);
  }

  editActivity(id: string, change: Partial<Activity>): void {
    const activities = this.open.plan.activities.map((one) => (one.id === id ? { ...one, ...change } : one));
    this.edit({ activities });
  }

  /** The stored plan becomes the one that is shown, with nothing left to save. */
  settle(plan: CoursePlan): void {
    Object.assign(this.open, { plan, saved: plan });
    this.dirty = false;
    runtime().saved();
  }

  refuseUnsaved(advice: string): void {
    if (this.dirty) throw new Error(advice);
  }

  async loadCourses(): Promise<void> {
    this.courses = (await wanted(this, shared().courseRequest({}))).courses;
  }

  async storedPlans(programId: string): Promise<readonly CoursePlan[]> {
    const asking = shared().coursePlanRequest(`/course-plan?programId=${encodeURIComponent(programId)}`);
    return (await wanted(this, asking)).lessons;
  }

  async selectCourse(programId: string): Promise<void> {
    this.refuseUnsaved('Lưu cấu trúc trước khi đổi khóa.');
    const selecting = this.nextSelection();
    const [catalog, plans] = await Promise.all([
      shared().courseRequest({ programId, sessionNo: '' }),
      this.storedPlans(programId),
    ]);
    if (!selecting.still()) return;
    const plan = newPlan(programId, catalog.sessions?.[0]?.no ?? 1);
    this.course = { pid: programId, catalog, plans, plan, saved: plan, items: [], openActivity: '' };
    this.lessonQuery = '';
    await this.selectLesson(plan.sessionNo);
  }

  /** When its files cannot be listed, the session shows without them. */
  async selectLesson(sessionNo: number): Promise<void> {
    this.refuseUnsaved('Lưu cấu trúc trước khi đổi buổi.');
    const selecting = this.nextSelection();
    const course = this.open;
    const session = sessionOf(course, sessionNo);
    const stored = course.plans.find((plan) => plan.sessionNo === sessionNo);
    const plan = stored ?? newPlan(course.pid, sessionNo, session?.summary?.topic);
    Object.assign(course, { plan, saved: plan, items: [], openActivity: '' });
    if (!session) return;
    const askPage = (page: number) => shared().courseRequest({ programId: course.pid, sessionNo, page });
    const items = await wholeSession(await askPage(1), askPage, {
      changed: 'Kho vừa thay đổi. Thử lại.',
      incomplete: 'Chưa lấy đủ nguồn của buổi.',
    });
    if (selecting.still()) course.items = items.filter(isAttachable);
  }

  private nextSelection(): Attempt {
    this.selecting?.cancel();
    this.selecting = attemptWithin(this);
    return this.selecting;
  }
}
