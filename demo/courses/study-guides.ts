import type { Panel, Panels, StudyGuide, StudyStep } from '../../src/mobile/courses/tables';
import type { CourseFile } from './library';
import { type Format, type Page, regionsOf } from './print/pdf';

export interface Step extends StudyStep {
  readonly instruction: string;
}

/** A lesson as it is printed, and what is done on its pages. */
export interface Lesson {
  readonly sessionNo: number;
  readonly format: Format;
  readonly pages: readonly Page[];
  readonly steps: readonly Step[];
  readonly notes: Pick<StudyGuide, 'noticeTitle' | 'notice' | 'assessment'>;
  /** Closes the guidance, after a paragraph for each step. */
  readonly advice: string;
}

export const pagesOf = ({ page, endPage = page }: Omit<StudyStep, 'label'>): number[] =>
  Array.from({ length: endPage - page + 1 }, (_, index) => page + index);

/** From session 40 on, pages are cut up for narrow screens; the teacher shows the half-way check on a large one. */
function hasPanel(sessionNo: number, page: number): boolean {
  if (sessionNo === 43) return page >= 9 && page <= 13;
  return sessionNo >= 40 && sessionNo !== 41;
}

function panelsOf({ sessionNo, format, pages, steps, notes }: Lesson): Panels {
  const panels: Record<string, Panel> = {};
  for (const step of steps) {
    for (const number of pagesOf(step)) {
      const page = pages[number - 1];
      if (!page || !hasPanel(sessionNo, number)) continue;
      // In a test the child sees the whole page at once.
      const whole = { label: page.title, x: 0, y: 0, width: 1, height: 1 };
      panels[number] = {
        instruction: step.instruction,
        regions: notes.assessment ? [whole] : regionsOf(format, page),
      };
    }
  }
  return panels;
}

export function studyGuideOf(lesson: Lesson, file: CourseFile): StudyGuide {
  const { sessionNo, steps, notes, advice } = lesson;
  const guide = {
    documentId: file.id,
    expectedSHA: file.sha256,
    steps: steps.map(({ instruction: _, ...step }) => step),
  };
  // The first lesson makes do with the reader's standard note.
  if (sessionNo === 1) return { ...guide, notice: notes.notice };
  const paragraphs = steps.map(
    ({ page, endPage, instruction }) => `Trang ${page}${endPage ? `–${endPage}` : ''}: ${instruction}`,
  );
  const panels = panelsOf(lesson);
  return {
    ...guide,
    ...notes,
    detail: [...paragraphs, advice].join('\n\n'),
    ...(Object.keys(panels).length > 0 && { mobilePanels: panels }),
    // The words of this page are worth a close look on a wide screen too.
    ...(sessionNo === 45 && panels[3] && { desktopPanels: { 3: panels[3] } }),
  };
}
