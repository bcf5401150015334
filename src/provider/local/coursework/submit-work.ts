/*
 * Takes a learner's text or file for an assignment and stores it as the current submission, moving
 * the one before it to the versions. The record is built from what the store holds at the start,
 * but written only after an await. A guard therefore repeats the checks just before the commit,
 * which writes the old version, the file entry and the new submission together.
 */
import type { Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { change } from '../core/store';
import { writeActorGuard } from '../core/writing';
import { chosenFile, keepWithFile } from '../files/stored-file';

/** Handing in work: each hand-in becomes the current one, and the one before it a version that stays. */
export function submitOperations(core: Core) {
  const { store } = core;

  return {
    async submitWork(payload, file = null) {
      const work = {
        assignmentId: text(payload.assignmentId),
        classId: text(payload.classId),
        text: text(payload.text),
      };
      const reason = workRefusal(core, work);
      if (reason) throw refusal(reason);
      // Text of spaces alone counts as empty here, but the text that is stored is not trimmed.
      if (!file && !trimmed(work.text)) throw refusal('Nộp văn bản hoặc chọn tệp.');

      const uid = text(core.state.user?.uid);
      const id = `${work.assignmentId}_${uid}`;
      const previous = store.get('submissions', id);
      // A snapshot by content, compared again at commit time: if another hand-in was stored
      // meanwhile, the version number worked out below would be out of date. With no earlier
      // submission both sides are undefined and match.
      const before = JSON.stringify(previous);
      const recheck = writeActorGuard(
        core,
        () => !workRefusal(core, work) && JSON.stringify(store.get('submissions', id)) === before,
      );

      // A first hand-in gets version 1 and one after version 2 gets 3. An earlier record without a
      // usable number counts as version 1, so the next is 2.
      const lastVersion = previous ? Number(previous.version) || 1 : 0;
      const version = lastVersion + 1;
      const attemptId = core.id('attempt');
      const path = `local-demo/submission/${id}-v${version}/${attemptId}`;
      const chosen = file ? chosenFile(core, file, true, path) : undefined;
      const submission = {
        ...work,
        id,
        studentUid: uid,
        version,
        attemptId,
        byUid: uid,
        status: 'submitted' as const,
        submittedAtMs: core.environment.now(),
        ...(chosen && { ...chosen.described, filePath: path }),
      };
      const commit = () => {
        // Must stay directly before the commit with no await between them, or the state could
        // change after it was checked.
        recheck();
        core.commit([
          ...(previous ? [change('submissionVersions', `${id}_v${lastVersion}`, previous)] : []),
          ...(chosen ? [chosen.entry] : []),
          // Replaced, not merged, so that the new version does not inherit the file of the old one.
          { collection: 'submissions', key: id, record: submission, replace: true },
        ]);
      };
      if (file) {
        // The commit goes along as a callback, so the record is written as part of keeping the
        // file and not ahead of it.
        await keepWithFile(core, path, file, commit);
      } else {
        await Promise.resolve();
        commit();
      }
      return { id, version, attemptId, submission };
    },
  } satisfies Partial<DataOperations>;
}

/** Why the signed user can't hand in work for this assignment now, or null. */
function workRefusal(core: Core, { assignmentId, classId }: Unread): string | null {
  const assignment = core.store.get('assignments', text(assignmentId));
  // A missing `published` field doesn't hide the assignment; only an explicit false does.
  const shows = assignment?.status === 'published' && assignment.published !== false;
  if (!shows || assignment.classId !== classId) {
    return 'Bài giao không tồn tại, chưa phát hành hoặc không thuộc lớp đã chọn.';
  }
  const isLearner = core.rights.roleNeed(['hv']) && core.rights.canClass(classId);
  return isLearner ? null : 'Chỉ học viên của lớp demo nộp bài.';
}
