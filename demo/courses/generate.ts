import type { LessonTables, MediaTables } from '../../src/mobile/courses/tables';
import { kindergarten } from './kindergarten';
import { type CourseFile, Library } from './library';
import {
  clothesGuides,
  finalTestGuides,
  midCourseGuides,
  passageGuides,
  pricesRecording,
  sampleTestGuide,
} from './listening';
import { movers } from './movers';
import { pronunciation, vocabulary } from './vocabulary';

export interface Courses {
  readonly files: readonly CourseFile[];
  readonly mediaTables: MediaTables;
  readonly lessonTables: LessonTables;
}

/** Makes every course file from `source/` and `recordings/`, and the tables that name them. */
export function generate(): Courses {
  const library = new Library();
  const { practiceSources, ...study } = kindergarten(library);
  const { moversSeries, moversBooks, guides: testGuides, ...tests } = movers(library);
  const { vocabularySeries, vocabularyWorksheet } = vocabulary(library);
  const { fishActivity, guides: phraseGuides } = pronunciation(library);
  const clothes = clothesGuides(library);
  return {
    files: library.files,
    mediaTables: {
      ...study,
      ...tests,
      vocabularyWorksheet,
      fishActivity,
      tacticsClothes: clothes.map(({ audioId, audioSHA }, index) => ({
        id: audioId,
        sha256: audioSHA,
        exercise: index + 1,
      })),
      passageTranscripts: [
        ...passageGuides(library),
        sampleTestGuide(library),
        ...testGuides,
        ...clothes,
        ...finalTestGuides(library),
        ...phraseGuides,
        ...midCourseGuides(library),
      ],
    },
    lessonTables: {
      practiceSources,
      vocabularySeries,
      moversSeries,
      moversBooks,
      clothesSources: clothes.map(({ audioId }) => audioId),
      pricesSource: pricesRecording(library).id,
      pronunciationSource: fishActivity[0]?.id ?? '',
    },
  };
}
