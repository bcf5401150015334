/*
 * Checks the rules that the phone's centre applies before it writes enrolments, classes and
 * website content. Each test works as the administrator first and ends as a teacher, whose attempt
 * must be refused. Refusals are told apart by their message, so the order of the checks matters as
 * well.
 */
import { expect, test } from 'vitest';
import { phoneOf } from '../../../../test/fixtures/phone-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';

test('enrols active learners while the class has seats', async () => {
  const { core, data, signIn } = await phoneOf('demo-admin');
  const enrol = (classId: string, uid: string) => data.enrollStudent(classId, uid);
  // Has the right role, so the disabled sign-in alone must keep this learner out.
  core.write('users', 'hv-locked', { role: 'hv', authDisabled: true });
  // Has seats to spare, so its status is the reason for the refusal.
  core.write('classes', 'OLD-01', { status: 'completed', capacity: 5 });
  for (const [classId, uid, message] of [
    ['gone', 'hv-chi', 'Lớp không còn tồn tại.'],
    ['OLD-01', 'hv-chi', 'Lớp đã đóng hoặc hoàn thành.'],
    ['WAY-01', 'demo-gv', 'Chọn học viên đang hoạt động để ghi danh.'],
    ['WAY-01', 'hv-locked', 'Chọn học viên đang hoạt động để ghi danh.'],
    ['KID-01', 'demo-hv-a', 'Đặt sức chứa hợp lệ trước khi ghi danh.'],
    ['WAY-01', 'demo-hv-a', 'Học viên đã ghi danh.'],
  ] as const) {
    // The message is also the assertion's label and names the case that failed.
    await expect(enrol(classId, uid), message).rejects.toThrow(message);
  }
  // Who has left counts neither as enrolled nor as a seat.
  expect(await enrol('WAY-01', 'hv-chi')).toMatchObject({ id: 'WAY-01_hv-chi', status: 'active' });
  // The enrolment above took the last seat, so an otherwise fitting learner is turned away.
  core.write('users', 'hv-new', { role: 'hv' });
  await expect(enrol('WAY-01', 'hv-new')).rejects.toThrow('Lớp đã đủ sức chứa.');
  await signIn('demo-gv');
  // The class is still full, yet the role is what the message names: rights are checked before
  // seats.
  await expect(enrol('WAY-01', 'hv-new')).rejects.toThrow('Chỉ quản trị được ghi danh học viên.');
});

test('a class keeps at least the seats that are taken', async () => {
  const { core, data, signIn } = await phoneOf('demo-admin');
  const whole = 'Sức chứa phải là số nguyên dương.';
  const taken = 'Sức chứa không được nhỏ hơn sĩ số đang ghi danh.';
  // This operation turns the text "12" into the number 12, while `updateClass` below refuses the
  // same text.
  expect(await data.setClassCapacity('WAY-01', '12')).toMatchObject({ id: 'WAY-01', capacity: 12 });
  await expect(data.setClassCapacity('WAY-01', 'abc')).rejects.toThrow(whole);
  await expect(unchecked(data).updateClass({ id: 'WAY-01', capacity: '12' })).rejects.toThrow(whole);
  // The class is found by its code in lower case. 2 is a valid number but lies below the seats
  // taken.
  await expect(unchecked(data).updateClass({ code: 'way-01', capacity: 2 })).rejects.toThrow(taken);
  // The generic call must not get past the check that the named operation makes.
  await expect(unchecked(data).callTrustedOp('classUpdate', { id: 'WAY-01', capacity: 0 })).rejects.toThrow(
    whole,
  );
  await expect(unchecked(data).updateClass({ id: 'gone', room: 'x' })).rejects.toThrow(
    'Lớp không còn tồn tại.',
  );
  // None of the refused updates touched the 12 set at the start.
  expect(core.store.get('classes', 'WAY-01')?.capacity).toBe(12);
  // The code is put in capitals and becomes the id; the status defaults to open.
  expect(await unchecked(data).createClass({ code: 'new-01', capacity: 1 })).toMatchObject({
    id: 'NEW-01',
    status: 'open',
  });
  await signIn('demo-gv');
  await expect(unchecked(data).createClass({ code: 'B' })).rejects.toThrow('Chỉ quản trị được sửa lớp.');
});

test('the website gets whole content', async () => {
  const { data, signIn } = await phoneOf('demo-admin');
  const content = { title: ' Khai giảng ', body: 'Tháng 10', status: 'published' };
  const first = await unchecked(data).saveSiteContent(content);
  expect(first).toMatchObject({ title: 'Khai giảng', body: 'Tháng 10' });
  // Content without an id is new each time, so saving it twice gives two records.
  expect((await unchecked(data).saveSiteContent(content)).id).not.toBe(first.id);
  // A body of spaces counts as empty.
  await expect(unchecked(data).saveSiteContent({ ...content, body: ' ' })).rejects.toThrow(
    'Nhập tiêu đề và nội dung trước khi lưu.',
  );
  await expect(unchecked(data).saveSiteContent({ ...content, status: 'live' })).rejects.toThrow(
    'Chọn trạng thái nội dung hợp lệ.',
  );
  await signIn('demo-gv');
  await expect(unchecked(data).saveSiteContent(content)).rejects.toThrow(
    'Chỉ quản trị được sửa nội dung website.',
  );
});
