/** Assignments as learners get them, and the files that they hand in. */
import { plainBytes } from '../../../src/common/file-types';
import { text } from '../../../src/common/text';
import type { StoredRow } from '../../../src/provider/local/core/collections';
import { checkAttemptId, checkFile, storagePath } from '../../../src/rules/coursework';
import { learnerAssignmentRow } from '../../../src/rules/materials/assignment-list';
import { malformed, Refusal } from '../refusal';
import type { FileAnswer, FileRequest } from '../services';
import { type Callables, everybody, missing, pageAfter, refused, staff } from './ground/callable';
import { offline } from './ground/offline-core';
import { denied, type Work } from './ground/work';

const PAGE = 50;

export const coursework: Callables<'learnerAssignmentList' | 'learnerAssignmentGet' | 'classWorkStats'> = {
  learnerAssignmentList: {
    roles: everybody,
    answer(input, work) {
      const { id: classId } = work.heldClass(input.classId);
      const published = work.rows(
        'assignments',
        (row) => row.classId === classId && row.status === 'published',
      );
      const { rows, next } = pageAfter(published, ({ id }) => `a_${id}`, input.cursor, PAGE);
      return { ok: true, classId, rows: rows.flatMap((row) => forLearners(row) ?? []), cursor: next };
    },
  },

  learnerAssignmentGet: {
    roles: everybody,
    answer({ classId, assignmentId }, work) {
      const assignment = forLearners(publishedAssignment(work, classId, assignmentId));
      return assignment ? { ok: true, assignment } : { ok: false };
    },
  },

  classWorkStats: {
    roles: staff,
    answer: ({ classId, ids }, work) => offline(work.core, 'classWorkStats', work.heldClass(classId).id, ids),
  },
};

/** A draft and another class's assignment look like one that does not exist. */
export function publishedAssignment(work: Work, classId: unknown, assignmentId: unknown) {
  const { id } = work.heldClass(classId);
  const assignment = work.row('assignments', assignmentId);
  return assignment?.classId === id && assignment.status === 'published' ? assignment : null;
}

function forLearners(assignment: StoredRow<'assignments'> | null) {
  return learnerAssignmentRow(assignment && { ...assignment, hasMaterial: Boolean(assignment.materialId) });
}

export function learnerWorkFile(request: FileRequest, work: Work): FileAnswer {
  if (request.method === 'POST') return receiveWork(request, work);
  if (request.method === 'GET') return sendWork(request, work);
  throw malformed('Yêu cầu không hợp lệ.');
}

function receiveWork({ headers, body }: FileRequest, work: Work): FileAnswer {
  if (work.me.role !== 'hv') throw denied('Chỉ học viên nộp bài của mình.');
  const header = (name: string) => decoded(text(headers[`x-quilo-${name}`]));
  const assignment = publishedAssignment(work, header('class'), header('assignment'));
  if (!assignment) throw refused('Bài chưa phát hành hoặc không còn.');
  const [attemptId, name] = [header('attempt'), header('file-name')];
  const fault = checkAttemptId(attemptId) ?? checkFile({ name, size: body.length });
  if (fault || !body.length) throw malformed(fault ?? 'Tệp rỗng.');

  const owner = { classId: assignment.classId, assignmentId: assignment.id, studentUid: work.me.uid };
  const path = storagePath({ ...owner, attemptId }, name);
  // A file that was handed in may have been graded: nothing ever replaces it.
  if (work.call.files.has(path)) {
    throw new Refusal('already-exists', 'Tệp của lần nộp này đã được lưu.', { code: 'work-file-exists' });
  }
  work.call.files.put({ path, bytes: body, contentType: header('file-type') || plainBytes });
  return { json: { ok: true, fileSize: body.length, storagePath: path } };
}

function decoded(header: string): string {
  try {
    return decodeURIComponent(header);
  } catch {
    throw malformed('Yêu cầu không hợp lệ.');
  }
}

function sendWork({ headers }: FileRequest, work: Work): FileAnswer {
  const submission = work.row('submissions', headers['x-quilo-submission']);
  if (!submission) throw denied();
  const { id, classId, assignmentId, studentUid } = submission;
  if (staff.includes(work.me.role)) work.heldClass(classId);
  else if (!work.core.rights.allowedStudent(studentUid)) throw denied();

  const version = work.call.documents.get(`submissions/${id}/versions/${Number(headers['x-quilo-version'])}`);
  // The learner wrote this path, and could have named anybody's file.
  const path = text(version?.storagePath);
  const file = path.startsWith(`work/${classId}/${assignmentId}/${studentUid}/`) && work.call.files.get(path);
  if (!file) throw missing('Bài nộp chưa có tệp.');
  return { bytes: file.bytes, contentType: file.contentType };
}
