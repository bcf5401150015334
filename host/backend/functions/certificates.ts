import type { Unread } from '../../../src/common/record';
import { text, trimmed } from '../../../src/common/text';
import type { StoredRow } from '../../../src/provider/local/core/collections';
import { page } from '../../../src/provider/local/core/paging';
import { learnerVisible, opFingerprint, publicView, statusOf } from '../../../src/rules/certificates';
import { malformed } from '../refusal';
import type { FileAnswer, FileRequest } from '../services';
import { admins, type Callables, everybody, missing, refused } from './ground/callable';
import { offline } from './ground/offline-core';
import { denied, type Work } from './ground/work';

type Step = 'certSave' | 'certAttach' | 'certPublish' | 'certRevoke';

function step<Answer extends object>(take: (input: Unread, work: Work) => Promise<Answer>) {
  return {
    roles: admins,
    fingerprint: opFingerprint,
    async answer(input: Unread, work: Work): Promise<Answer> {
      const answer = await take(input, work);
      const certId = text(Reflect.get(answer, 'certId') ?? input.certId);
      const { classId, studentUid, status } = work.row('certificates', certId) ?? {};
      work.audit = { certId, classId, studentUid, status };
      return answer;
    },
  };
}

export const certificates: Callables<Step | 'certList' | 'certHistory'> = {
  certSave: step((input, { core }) => offline(core, 'certSave', input)),
  certAttach: step((input, { core, draft }) => {
    draft.droppedFiles.push(text(input.uploadPath));
    return offline(core, 'certAttach', input);
  }),
  certPublish: step((input, { core }) => offline(core, 'certPublish', input)),
  certRevoke: step((input, { core }) => offline(core, 'certRevoke', input)),

  certHistory: { roles: admins, answer: ({ certId }, { core }) => offline(core, 'certHistory', certId) },

  certList: {
    roles: everybody,
    answer(input, work) {
      const { role, uid, selectedStudentUid } = work.me;
      const isFamily = role === 'hv' || role === 'ph';
      const classId = trimmed(input.classId);
      const studentUid =
        trimmed(input.studentUid) || text({ hv: uid, ph: selectedStudentUid, gv: '', admin: '' }[role]);
      if (isFamily && !studentUid) return { rows: [], next: null };
      if (isFamily && !work.core.rights.allowedStudent(studentUid)) throw denied();
      if (role === 'gv' && classId) work.heldClass(classId);
      const found = work
        .rows(
          'certificates',
          (row) => (!classId || row.classId === classId) && (!studentUid || row.studentUid === studentUid),
        )
        .filter((row) => mayRead(work, row) && (!input.state || statusOf(row) === input.state))
        .sort((a, b) => Number(b.issuedAtMs) - Number(a.issuedAtMs));
      const { rows, next } = page(found, input);
      return { rows: rows.map((row) => publicView(row.id, row)), next };
    },
  },
};

/** A certificate stays the learner's after the class has ended. */
function mayRead(work: Work, certificate: StoredRow<'certificates'>): boolean {
  if (work.me.role === 'admin') return true;
  if (work.me.role !== 'gv')
    return learnerVisible(certificate) && work.core.rights.allowedStudent(certificate.studentUid);
  const record = work.row('classes', certificate.classId);
  return record !== null && work.holds(record);
}

export function certificateFile({ method, headers }: FileRequest, work: Work): FileAnswer {
  if (method !== 'GET') throw malformed('Chỉ đọc được tệp chứng nhận.');
  const certificate = work.row('certificates', headers['x-quilo-certificate']);
  if (!certificate || !mayRead(work, certificate)) throw denied();
  if (text(certificate.fileVersion) !== text(headers['x-quilo-version'])) {
    throw refused('Chứng nhận vừa thay đổi — đóng và mở lại.', { code: 'certificate-changed' });
  }
  const file = work.call.files.get(text(certificate.filePath));
  if (!file) throw missing('Chứng nhận chưa có tệp đính kèm.');
  return { bytes: file.bytes, contentType: file.contentType };
}
