/** What was really taught in a session, written beside what the programme asks for. */
import { fields } from '../../../common/record';
import { trimmed } from '../../../common/text';
import type { LessonTexts } from '../../../records';
import { type Html, html } from '../../ui/html';
import { requireFilled, type Saved, type Saving, type Visit } from '../editor';
import { disclosure, ownParagraph } from '../parts/blocks';
import { form, textArea } from '../parts/form';
import { lessonKeyOf, otherDay, readLesson } from './lesson';

const folded = (standard: Html) => disclosure('Nội dung chuẩn của buổi · chỉ đọc', standard);

export async function journalScreen(visit: Visit, frameStandard = folded): Promise<Html> {
  const { key, records, head } = await readLesson(visit);
  const log = await visit.read('sessionLog', key.classId, key.no, records);
  const standard = await visit.read('readSessionStandard', key.classId, key.sessionId);
  const taken = await otherDay(visit, key, 'Nhật ký', log ? [log] : []);
  const areas = [
    textArea('Nội dung đã dạy thực tế', 'taught', log?.taught),
    textArea('Bài tập đã giao', 'homework', log?.homework),
    textArea('Nhận xét chung', 'generalNote', log?.generalNote),
    textArea('Việc buổi sau', 'nextWork', log?.nextWork),
  ];
  return html`${head}${frameStandard(standardText(standard))}
    ${taken ?? form('journal', key, areas, 'Lưu nhật ký')}`;
}

const partLabels: Readonly<Record<keyof LessonTexts, string>> = {
  sb: 'Nội dung trên lớp',
  note: 'Ghi chú đào tạo',
  hw: 'Bài tập về nhà',
  esl: 'Hoạt động ESL',
  qa: 'Hoạt động QA',
};

/** A stored standard has its `content` in parts; older ones have one text. */
function standardText(standard: unknown): Html {
  const { taught, content, title } = fields(standard);
  const parts = Object.entries(partLabels).flatMap(([name, label]) => {
    const words = trimmed(fields(content)[name]);
    return words ? html`<div><b>${label}</b>${ownParagraph(words)}</div>` : [];
  });
  if (!taught && parts.length > 0) return html`${parts}`;
  const words = taught || (typeof content === 'string' && content) || title;
  return ownParagraph(words, 'Chưa có nội dung chuẩn gắn với buổi này.');
}

export async function saveJournal(saving: Saving): Promise<Saved> {
  const { write, value, asTyped } = saving;
  requireFilled(saving, ['taught'], 'Nhập nội dung đã dạy trước khi lưu.');
  const { classId, no, sessionId } = lessonKeyOf(saving);
  await write('saveSessionLog', classId, no, {
    sessionId,
    taught: value('taught'),
    homework: asTyped('homework'),
    generalNote: asTyped('generalNote'),
    nextWork: asTyped('nextWork'),
  });
  return 'Đã lưu nhật ký.';
}
