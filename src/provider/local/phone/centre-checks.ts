/*
 * Puts tests in front of the class, enrolment and website writes of `former`: a wrapper throws a
 * message for the user at the first test that fails, and hands the call on only after the last
 * one. The class wrappers share one capacity test. It counts the same active enrolment rows as the
 * enrolling does, so a capacity can't be set below the learners in the class, nor a learner be
 * added beyond it. The tests only read the store; the saving is left to `former`.
 */
import { isLearnerAccount } from '../../../common/centre/seats';
import { fields, isRecord, type Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { DataOperations } from '../../contract';
import { classKey } from '../classes/class-writes';
import type { Core } from '../core/core';
import { adminOnly } from '../core/writing';

/** Tests what administrators write about classes, enrolments and the website before it is saved. */
export function centreChecks(core: Core, former: DataOperations) {
  const { store } = core;

  const administratorsOnly = (message: string) => {
    if (!core.rights.roleNeed(adminOnly)) throw new Error(message);
  };
  // Only active rows count, so an enrolment that has ended frees its seat and doesn't stand in the
  // way of a new one.
  const learnersOf = (classId: string) =>
    store.entries('enrollments').filter(([, row]) => row.classId === classId && row.status === 'active');

  const mobileClassCapacityCheck = (payload: Unread) => {
    administratorsOnly('Chỉ quản trị được sửa lớp.');
    // A payload without the key leaves the capacity alone, so a mere change of name passes. A key
    // that is there with `undefined` is tested, and refused.
    if (!Object.hasOwn(payload, 'capacity')) return;
    const { capacity } = payload;
    if (!isSeatCount(capacity)) throw new Error('Sức chứa phải là số nguyên dương.');
    // Equal is allowed: with 12 active learners a capacity of 12 passes and 11 is refused.
    if (capacity < learnersOf(classKey(payload)).length) {
      throw new Error('Sức chứa không được nhỏ hơn sĩ số đang ghi danh.');
    }
  };

  return {
    async createClass(payload) {
      mobileClassCapacityCheck(payload);
      return former.createClass(payload);
    },
    async updateClass(payload) {
      mobileClassCapacityCheck(payload);
      if (!store.get('classes', classKey(payload))) throw new Error('Lớp không còn tồn tại.');
      return former.updateClass(payload);
    },
    async setClassCapacity(classId, capacity) {
      // The number may come as text: '12' becomes 12. Empty text gives 0 and a word gives NaN, and
      // the shared test refuses both.
      const seats = Number(text(capacity));
      mobileClassCapacityCheck({ id: classId, capacity: seats });
      if (!store.get('classes', classId)) throw new Error('Lớp không còn tồn tại.');
      return former.setClassCapacity(classId, seats);
    },

    async enrollStudent(classId, studentUid, extra) {
      administratorsOnly('Chỉ quản trị được ghi danh học viên.');
      const record = store.get('classes', classId);
      if (!record) throw new Error('Lớp không còn tồn tại.');
      if (record.status === 'closed' || record.status === 'completed') {
        throw new Error('Lớp đã đóng hoặc hoàn thành.');
      }
      const learner = store.get('users', studentUid);
      if (!isLearnerAccount(learner) || learner?.authDisabled) {
        throw new Error('Chọn học viên đang hoạt động để ghi danh.');
      }
      const { capacity } = record;
      // Without this test a class with no capacity would never be full, since `length >=
      // undefined` is false.
      if (!isSeatCount(capacity)) throw new Error('Đặt sức chứa hợp lệ trước khi ghi danh.');
      const learners = learnersOf(classId);
      // A row may name the learner in either field. This goes before the test for a full class, so
      // that a learner who is already in one is told the true reason.
      if (learners.some(([, row]) => row.uid === studentUid || row.personId === studentUid)) {
        throw new Error('Học viên đã ghi danh.');
      }
      // With 12 seats and 11 learners, 11 >= 12 is false and one more gets in; the next is
      // refused.
      if (learners.length >= capacity) throw new Error('Lớp đã đủ sức chứa.');
      return former.enrollStudent(classId, studentUid, extra);
    },

    async saveSiteContent(input) {
      administratorsOnly('Chỉ quản trị được sửa nội dung website.');
      const title = trimmed(fields(input).title);
      const body = trimmed(fields(input).body);
      // The portal's items have their words under `data`.
      const hasWords = body || isRecord(fields(input).data);
      if (!title || !hasWords) throw new Error('Nhập tiêu đề và nội dung trước khi lưu.');
      if (!['draft', 'published', 'archived'].includes(text(input.status))) {
        throw new Error('Chọn trạng thái nội dung hợp lệ.');
      }
      return former.saveSiteContent({ ...input, title, body });
    },
  } satisfies Partial<DataOperations>;
}

function isSeatCount(value: unknown): value is number {
  // `Number.isInteger` is false for text, NaN and infinity, so '12' is no seat count until it is
  // converted.
  return Number.isInteger(value) && Number(value) >= 1;
}
