/** The files of Kindergarten A, each with its study guide. */

import { phonicsBookId } from '../../src/mobile/courses/media/labels';
import type { LessonTables, MediaTables, StudyGuide } from '../../src/mobile/courses/tables';
import { activities, gamePage } from './activities';
import { digest } from './digest';
import { type CourseFile, driveId, type Library } from './library';
import { phonicsBook } from './phonics';
import { type Page, pdf } from './print/pdf';
import {
  assessments,
  finalSessions,
  plans,
  practices,
  sightWords,
  type Topic,
  topics,
  usualPlans,
} from './source/kindergarten';
import { round, times } from './source/word';
import { type Lesson, pagesOf, studyGuideOf } from './study-guides';

const placesOf = (sessionNos: readonly number[]) => sessionNos.map((no) => `P01:${no}`);

/** The session whose lesson comes with a sheet for the teacher's observations. */
const observedSession = 21;

function notesOf(sessionNo: number, { vietnamese }: Topic): Pick<Lesson, 'notes' | 'advice'> {
  if (assessments.includes(sessionNo)) {
    return {
      notes: {
        assessment: true,
        noticeTitle: 'Phần đánh giá do giáo viên thực hiện',
        notice:
          'Bộ tranh để cô hỏi từng con. Ở nhà, bố mẹ chỉ cần cùng con xem tranh và gọi tên, không cần chấm điểm.',
      },
      advice:
        'Hỏi riêng từng con trong khoảng năm phút. Ghi "tự làm được", "cần gợi ý" hoặc "chưa làm được" cho mỗi phần; không sửa lỗi trong lúc hỏi.',
    };
  }
  return {
    notes: {
      noticeTitle: 'Bài hát và trò chơi học trên lớp',
      notice: `Bài "${vietnamese}": con xem hình và nói theo được ngay. Bài hát, video của buổi học chưa có tệp đi kèm.`,
    },
    advice: 'Mỗi lần chỉ cần năm đến mười phút. Phần tô và viết làm trên giấy, không làm trên màn hình.',
  };
}

function lessonOf(sessionNo: number, topic: Topic): Lesson {
  const plan = plans[sessionNo] ?? round(usualPlans, Math.floor(sessionNo / 2));
  const material = { ...topic, sightWords: sightWords[sessionNo] };
  const steps = plan.map(([kind, page, endPage]) => ({ ...activities[kind], page, endPage }));
  const pages = times(Math.max(...steps.flatMap(pagesOf)), (index): Page => {
    const step = steps.find((one) => pagesOf(one).includes(index + 1));
    if (step) {
      const turn = { index: index + 1 - step.page, pages: pagesOf(step).length };
      return { kicker: step.label, title: step.heading, cards: step.cards(material, turn) };
    }
    if (index > 0) return gamePage(material, index + 1);
    const cover = topic.words.slice(0, 4).map(({ picture }) => picture);
    return { kicker: `Kindergarten A · ${topic.vietnamese}`, title: topic.title, cover };
  });
  return {
    sessionNo,
    format: sessionNo === 5 ? 'sheet' : 'slide',
    pages,
    steps: steps.map(({ label, page, endPage, instruction }) => ({ label, page, endPage, instruction })),
    ...notesOf(sessionNo, topic),
  };
}

/** Most lessons are the preview of a slide deck; one is a worksheet, one a deck cut short. */
function idOf(sessionNo: number): string {
  const key = `kindergarten-${sessionNo}`;
  if (sessionNo === 5) return driveId(key);
  return sessionNo === 40 ? `compact-kga40-${digest(key).slice(0, 16)}` : `preview-${driveId(key, 44)}`;
}

function observationSheet(library: Library, { steps }: Lesson): StudyGuide['supportingDocuments'] {
  const label = 'Phiếu quan sát chặng 1';
  const lines = steps.flatMap((step) => [
    `# ${step.label}`,
    '(  ) Tự làm được      (  ) Cần gợi ý      (  ) Chưa làm được',
    '',
  ]);
  const bytes = pdf('sheet', [
    { title: label, lines: ['Tên của con: ______________________', '', ...lines] },
  ]);
  const { id, sha256 } = library.add(placesOf([observedSession]), driveId(label), `${label}.pdf`, bytes);
  return [{ id, sha256, label }];
}

interface Guided {
  readonly file: CourseFile;
  readonly guide: StudyGuide;
}

function topicLessons(library: Library): Guided[] {
  return Object.entries(topics).map(([session, topic]) => {
    const lesson = lessonOf(Number(session), topic);
    const { sessionNo, format, pages } = lesson;
    const sessions = finalSessions.includes(sessionNo) ? finalSessions : [sessionNo];
    const name = `${topic.title.replace(/[!,]/g, '')}${format === 'sheet' ? ' worksheet' : ''}.pdf`;
    const file = library.add(
      placesOf(sessions),
      idOf(sessionNo),
      name,
      pdf(format, pages, { name: topic.title }),
    );
    const supportingDocuments = sessionNo === observedSession ? observationSheet(library, lesson) : undefined;
    return { file, guide: { ...studyGuideOf(lesson, file), supportingDocuments } };
  });
}

function phonicsLessons(library: Library): Guided[] {
  const units = phonicsBook();
  const book = units.flatMap(({ pages }) => pages);
  const imprint = { name: 'Phonics' };
  library.add(
    placesOf(units.map(({ sessionNo }) => sessionNo)),
    phonicsBookId,
    'Phonics book.pdf',
    pdf('sheet', book, imprint),
  );
  return units.map((unit) => {
    const firstPage = book.findIndex((page) => unit.pages.includes(page)) + 1;
    const file = library.add(
      placesOf([unit.sessionNo]),
      `lesson-excerpt-${phonicsBookId}-${unit.sessionNo}`,
      // The library tells an excerpt's topic and pages from this form of name.
      `Oxford-Phonics-World-1_${unit.topic}_pages-${firstPage}-${firstPage + unit.pages.length - 1}.pdf`,
      pdf('sheet', unit.pages, { ...imprint, firstPage }),
    );
    return { file, guide: studyGuideOf(unit, file) };
  });
}

export function kindergarten(
  library: Library,
): Pick<MediaTables, 'studyGuides' | 'reviewedStudySources'> & Pick<LessonTables, 'practiceSources'> {
  const lessons = [...topicLessons(library), ...phonicsLessons(library)];
  return {
    studyGuides: lessons.map(({ guide }) => guide),
    reviewedStudySources: lessons.flatMap(({ file: { sessionNos, id, sha256 } }) =>
      sessionNos.map((sessionNo) => ({ sessionNo, assetId: id, sha256 })),
    ),
    practiceSources: practices.flatMap((practice) => {
      const sourceSessionNo = practice.sessionNo - 1;
      return lessons
        .filter(({ file }) => file.sessionNos.includes(sourceSessionNo))
        .map(({ file: { id, size, sha256 } }) => ({
          ...practice,
          sourceSessionNo,
          sourceId: id,
          size,
          sha256,
        }));
    }),
  };
}
