/**
 * Each hand-in is one attempt, whose id is remembered until it succeeds. The same work under the same id is stored
 * once; work that was edited after a lost answer becomes an attempt of its own.
 */
import { text, trimmed } from '../../../common/text';
import type { Submission } from '../../../records';
import type { AttemptStore } from '../../../rules/coursework/attempts';
import type { SubmitAnswer, WorkInput } from '../../contract';
import type { ActorCheck, Cloud } from '../core/cloud';
import { codeOf, failure, loaded, messageOf, refuseWith } from '../core/errors';
import type { Room } from '../core/operations';
import { isStopped } from '../core/state';
import type { Database } from '../platform/database';
import { type Attempt, WorkUpload } from './work-upload';

const notALearner = 'Chỉ học viên nộp bài của mình. Phụ huynh không nộp thay con.';
const stale = () => failure('stale', 'Phiên đã đổi. Bài chưa nộp sang tài khoản khác.');
const workRules = () => loaded(globalThis.OEAssignOps, 'Thiếu module nộp bài.');

/** Another attempt may take the version's number first, which the database's rules refuse in one of these ways. */
const lostRace = ['permission-denied', 'aborted', 'failed-precondition'];
/**
 * Counts the first try too, so a commit is repeated three times at most.
 */
const mostTries = 4;

/** The tab's own storage; where the browser denies it, as long as the page lives. */
function attemptStore(): AttemptStore {
  try {
    if (globalThis.sessionStorage) return globalThis.sessionStorage;
  } catch {
    // Some browsers throw at the mere mention of it.
  }
  // Reached both when the storage throws and when it is merely absent.
  const kept = new Map<string, string>();
  return {
    getItem: (key) => kept.get(key) ?? null,
    setItem: (key, value) => void kept.set(key, String(value)),
    removeItem: (key) => void kept.delete(key),
  };
}

export function workSubmission(cloud: Cloud) {
  // One store for all hand-ins of this room. Were it made for each call, the fallback would forget
  // the attempt id between a failed hand-in and its repetition.
  const attempts = attemptStore();
  return {
    async submitWork(input, file) {
      const rules = workRules();
      const { current } = cloud.state;
      if (current.status !== 'signed' || current.user?.role !== 'hv') throw new Error(notALearner);
      if (isStopped(current)) throw new Error('Tài khoản không còn được nộp bài.');
      refuseWith(rules.checkSubmission(input, file));
      const checkActor = cloud.captureWriteActor(['hv'], notALearner, stale);
      try {
        return await new HandIn(cloud, checkActor, attempts, input).submit(file);
      } catch (error) {
        // If the account has changed meanwhile, this throws the stale-session error in place of
        // whatever went wrong because of it.
        checkActor();
        throw error;
      }
    },
  } satisfies Room;
}

/**
 * One hand-in, from the check of the assignment to the answer. `attempt` is the part that may
 * change on the way: file path and record are worked out from it each time, so drawing a new
 * attempt moves both together.
 */
class HandIn {
  private readonly rules = workRules();
  private readonly db: Database;
  private readonly id: Submission['id'];
  private attempt: Attempt;
  private upload: WorkUpload | null = null;

  constructor(
    private readonly cloud: Cloud,
    private readonly checkActor: ActorCheck,
    private readonly attempts: AttemptStore,
    private readonly input: WorkInput,
  ) {
    const { assignmentId, classId } = input;
    this.db = cloud.needDb();
    const studentUid = this.db.uid;
    // A caller's own id goes first, else the remembered one is taken, or a new one is made and
    // remembered. This is how a second click lands on the same attempt.
    const attemptId = input.attemptId || this.rules.peekOrCreateAttempt(attempts, assignmentId, studentUid);
    refuseWith(this.rules.checkAttemptId(attemptId));
    if (!classId) throw new Error('Chưa có lớp của bài giao.');
    this.id = this.rules.submissionId(assignmentId, studentUid);
    this.attempt = { classId, assignmentId, studentUid, attemptId };
  }

  async submit(file?: File | null): Promise<SubmitAnswer> {
    await this.needPublished();
    const stored = await this.db.submissions.doc(this.id).read();
    this.checkActor();
    // The bytes are read before anything is compared or stored, because both steps need them.
    this.upload = file ? await WorkUpload.of(this.cloud, this.checkActor, file) : null;
    const answer = (await this.arrivedBefore(stored)) ?? (await this.store(stored));
    this.checkActor();
    // Cleared only after success. A hand-in that fails keeps its id, and so the next one can find
    // out whether it arrived after all.
    this.rules.clearAttempt(this.attempts, this.attempt.assignmentId, this.attempt.studentUid);
    return answer;
  }

  private async needPublished(): Promise<void> {
    const { classId, assignmentId } = this.attempt;
    const { ok, assignment } = await this.cloud.data
      .callReadOp('learnerAssignmentGet', { classId, assignmentId })
      .catch((error: unknown) => {
        // The reason may stand in the code or in the message, so both are searched.
        const said = `${codeOf(error)} ${messageOf(error)}`;
        if (said.includes('permission-denied')) throw new Error('Không mở được bài giao này');
        if (said.includes('invalid-argument')) throw new Error('Bài giao không hợp lệ. Tải lại danh sách.');
        throw error;
      });
    this.checkActor();
    if (ok === false || assignment?.status !== 'published' || assignment.classId !== classId) {
      throw new Error('Bài chưa phát hành hoặc không còn.');
    }
  }

  /** The answer that was lost, where the stored submission is this attempt and this very work. */
  private async arrivedBefore(stored: Partial<Submission> | null): Promise<SubmitAnswer | null> {
    const { assignmentId, studentUid, attemptId } = this.attempt;
    // A caller that names its attempt doesn't know when an earlier call had to draw another.
    const remembered = this.attempts.getItem(this.rules.attemptStorageKey(assignmentId, studentUid));
    // Stored work of some other attempt is simply the previous version, and this hand-in goes on
    // to store the next.
    if (!stored?.attemptId || ![attemptId, remembered].includes(stored.attemptId)) return null;
    const sameFile = async () => !this.upload || this.upload.isStoredAt(text(stored.storagePath));
    // The bytes are fetched only when name, size and text already agree. Without a file,
    // `readsLike` has made sure that the stored work has none either.
    if (this.readsLike(stored) && (await sameFile())) return this.answer(stored, true);
    // With the old id, `commit` would take the edited work for a repetition. If `Dear` was stored
    // as version 1 and `Dear Lan` comes under the same id, the new attempt makes it version 2.
    this.drawAttempt();
    return null;
  }

  private async store(stored: Partial<Submission> | null): Promise<SubmitAnswer> {
    const path = this.upload?.pathOf(this.attempt);
    // Asked before the upload, so that a refusal leaves no file behind.
    if (this.rules.storagePathConflictsWithGraded(stored, path, this.input.grade)) {
      throw new Error('Không ghi đè tệp của bản đã chấm. Nộp lại bản mới.');
    }
    const answer = await this.storeAttempt();
    if (answer) return answer;
    // The id belongs to other work, so one fresh id is tried. If that is taken as well, the
    // learner is asked to start again.
    this.drawAttempt();
    const second = await this.storeAttempt();
    if (!second) throw failure('work-file-kept', 'Tệp của lần nộp này đã được lưu — thử nộp lại');
    return second;
  }

  /** Null where the attempt's id is taken by other work. */
  private async storeAttempt(): Promise<SubmitAnswer | null> {
    // The file goes first, so that no record points to a path without one. If the commit then
    // fails, the file stays, and a repetition with the same bytes can use it.
    if (this.upload && !(await this.upload.place(this.attempt))) return null;
    for (let tries = 1; ; tries++) {
      try {
        return await this.commit();
      } catch (error) {
        this.checkActor();
        // Only lost races are worth repeating, since the next run reads the stored version again.
        // A null from `commit` is an answer, not an error, and ends the loop.
        if (tries === mostTries || !lostRace.includes(codeOf(error))) throw error;
      }
    }
  }

  private commit(): Promise<SubmitAnswer | null> {
    const { db, rules, attempt } = this;
    const submission = db.submissions.doc(this.id);
    const versionDoc = (version: number) => db.versions(this.id).doc(String(version));
    // The version number that this commit last tried to write, 0 before the first run. Say it sent
    // version 2, the answer was lost, and another tab has stored version 3 since: the submission
    // no longer shows this attempt, so version 2 is read to see whether it is ours.
    let sent = 0;
    return db.transaction(async (transaction) => {
      this.checkActor();
      const stored = await transaction.read(submission);
      // Another tab may have handed in since this one's answer was lost.
      const own = sent && Number(stored?.version) > sent ? await transaction.read(versionDoc(sent)) : stored;
      this.checkActor();
      // The same id with the same work is the lost answer. The same id with other work gives null,
      // for which `store` draws a new attempt.
      if (own && rules.planSubmit(own, attempt.attemptId).reused) {
        return this.readsLike(own) ? this.answer(own, true) : null;
      }
      // Worked out anew in each run from what is stored at that moment, so a lost race leads to
      // the next free number.
      sent = rules.planSubmit(stored, attempt.attemptId).version;
      const record = rules.buildSubmissionWrite({ ...attempt, ...this.content() }, db.uid, sent);
      transaction.set(submission, { ...record, submittedAt: db.now(), updatedAt: db.now() });
      // Written in the same transaction as the submission, so the latest work and its entry in the
      // history can't drift apart.
      transaction.set(versionDoc(sent), {
        ...rules.buildVersionWrite(record, db.uid),
        submittedAt: db.now(),
      });
      return this.answer(record, false);
    });
  }

  /**
   * The work as the record will hold it. Without a file the fields are empty and the size is 0,
   * which `readsLike` relies on.
   */
  private content() {
    const { upload } = this;
    return {
      text: trimmed(this.input.text),
      storagePath: upload?.pathOf(this.attempt) ?? '',
      fileName: upload?.file.name ?? '',
      fileSize: upload?.file.size ?? 0,
      contentType: upload?.file.type ?? '',
    };
  }

  /** As far as the record tells: it doesn't hold the file's bytes. */
  private readsLike(stored: Partial<Submission>): boolean {
    const wanted = this.content();
    // Fields that the record lacks count as empty or 0, so work stored without a file equals a
    // hand-in without one.
    const sameFile = text(stored.fileName) === wanted.fileName && (stored.fileSize ?? 0) === wanted.fileSize;
    return sameFile && text(stored.text) === wanted.text;
  }

  private drawAttempt(): void {
    const { assignmentId, studentUid } = this.attempt;
    // Must come first: otherwise the next line would get the remembered id back instead of a new
    // one.
    this.rules.clearAttempt(this.attempts, assignmentId, studentUid);
    const attemptId = this.rules.peekOrCreateAttempt(this.attempts, assignmentId, studentUid);
    this.attempt = { ...this.attempt, attemptId };
  }

  private answer({ version, attemptId }: Partial<Submission>, reused: boolean): SubmitAnswer {
    return { id: this.id, version: Number(version), reused, attemptId: text(attemptId) };
  }
}
