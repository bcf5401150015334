/** Which guide belongs to a document, and where its reading begins. Every binding goes by the digest of the bytes. */

import type { PracticeSource, StudyGuide } from '../../courses/tables';
import { areValidSteps, lastPageOf, pagesOf, stepAt } from '../parts/study-steps';
import type { Opened } from '../viewer/file';

interface DocumentFacts {
  readonly sha: string;
  readonly size: number;
  readonly pages: number;
}

type Practice = Pick<PracticeSource, 'size' | 'page' | 'label' | 'note'>;

/** What the course's tables and the device know of this digest. */
export interface Known {
  readonly guide: StudyGuide | null;
  readonly practice: Practice | null;
  readonly page: number | null;
  readonly allPages: boolean | null;
}

export interface Start {
  readonly guide: StudyGuide | null;
  readonly page: number;
  /** Where the lesson begins. */
  readonly startPage: number;
  /** The arrows go from activity to activity. */
  readonly followSteps: boolean;
  /** The page is a remembered one. */
  readonly resumed: boolean;
  /** Seeing all pages differs from following the activities. */
  readonly hasModes: boolean;
}

const largestGuided = 8 * 1024 * 1024;
const notReviewed = 'The document is not the reviewed one';

/** Fails when an activity or a practice page was asked for in other bytes than the reviewed ones. */
export function startOf(document: DocumentFacts, asked: Opened, known: Known): Start {
  const { studyTarget, practiceTarget } = asked;
  const practice = practiceTarget ? checkedPractice(document, known.practice) : null;
  const guide = usableGuide(document, known.guide, practice);
  const steps = guide?.steps ?? [];
  if (studyTarget) {
    const isSame =
      guide?.documentId === studyTarget.sourceId && guide.expectedSHA === studyTarget.expectedSHA;
    if (!isSame || !steps.some(({ page }) => page === studyTarget.page)) throw new Error(notReviewed);
  }

  const startPage = practice?.page ?? steps[0]?.page ?? 1;
  const askedPage = studyTarget?.page ?? practice?.page;
  const page = askedPage ?? known.page ?? startPage;
  const hasModes = guide !== null && (pagesOf(steps).length < document.pages || hasPanels(guide));
  const leftWithAllPages = askedPage === undefined && hasModes && known.allPages === true;
  const followSteps = !leftWithAllPages && stepAt(steps, page) !== undefined;
  const resumed = askedPage === undefined && page !== startPage;
  return { guide, page, startPage, followSteps, resumed, hasModes };
}

function checkedPractice({ size, pages }: DocumentFacts, practice: Practice | null): Practice {
  if (practice?.size !== size || practice.page > pages) throw new Error(notReviewed);
  return practice;
}

function usableGuide(
  { sha, size, pages }: DocumentFacts,
  filed: StudyGuide | null,
  practice: Practice | null,
): StudyGuide | null {
  if (size > largestGuided || filed?.expectedSHA !== sha || !Array.isArray(filed.steps)) return null;
  const guide = practice ? narrowed(filed, practice) : filed;
  return areValidSteps(guide.steps, pages) ? guide : null;
}

/** A practice lesson repeats the rest of one activity of the lesson before. */
function narrowed(guide: StudyGuide, { page, label, note }: Practice): StudyGuide {
  const step = stepAt(guide.steps, page);
  const steps = step ? [{ label, page, endPage: lastPageOf(step) }] : [];
  return { ...guide, steps, noticeTitle: 'Phần thực hành dùng lại', detail: note };
}

function hasPanels({ mobilePanels, desktopPanels }: StudyGuide): boolean {
  return Object.keys({ ...mobilePanels, ...desktopPanels }).length > 0;
}
