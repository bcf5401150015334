import { Editing } from '../../../common/editing';
import type { Change } from '../../../common/edits';
import { mapped } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { ListedMaterial } from '../../../provider/contract';
import type { MaterialKind } from '../../../records';
import { perActor } from '../../kit/actor';
import { entered, form, pickedFile } from '../../kit/form';
import { standingOf } from '../stored';

/** A stored material, or with no id what a new one begins with. */
export type MaterialDraft = Partial<ListedMaterial> & { readonly sourceNote?: string };

export const NOTE_FIELD = 'oe-mat-source-note';
export const FILE_FIELD = 'oe-mat-file';
export const URL_FIELD = 'oe-mat-url';

const entries = form({
  title: 'oe-mat-title',
  description: 'oe-mat-desc',
  programId: 'oe-mat-program',
  classId: 'oe-mat-class',
  sessionNo: 'oe-mat-session',
  url: URL_FIELD,
});

/** It is kept apart from the material, and read later. */
const note = form({ sourceNote: NOTE_FIELD });

/** The page's state holds these, as they decide which other fields show. */
export interface Choices {
  readonly kind: MaterialKind;
  readonly sourceType: 'upload' | 'url';
  readonly isTemplate: boolean;
  /** The learner that a personal report is for. */
  readonly studentUid: string;
  readonly fileName: string;
}

export function choicesOf(draft: MaterialDraft): Choices {
  return {
    kind: draft.kind ?? 'worksheet',
    sourceType: draft.sourceType === 'url' ? 'url' : 'upload',
    isTemplate: draft.isTemplate === true,
    studentUid: text(draft.studentUid),
    fileName: text(draft.fileName || draft.storagePath),
  };
}

export const heldAs = ({ kind, sourceType, isTemplate, studentUid, fileName }: Choices) => ({
  matKind: kind,
  matSource: sourceType,
  matTemplate: isTemplate,
  matStudentUid: studentUid,
  matFileHint: fileName,
});

export const choicesIn = (held: ReturnType<typeof heldAs>): Choices => ({
  kind: held.matKind,
  sourceType: held.matSource,
  isTemplate: held.matTemplate,
  studentUid: held.matStudentUid,
  fileName: held.matFileHint,
});

function describeChoice(name: keyof Choices, stored: Choices) {
  const described = {
    kind: ['Nhóm', stored.kind],
    sourceType: ['Nguồn', stored.sourceType === 'url' ? 'Gắn đường dẫn https' : 'Tải tệp lên kho'],
    isTemplate: ['Đây là mẫu', stored.isTemplate ? 'có' : 'không'],
    studentUid: ['Học viên nhận báo cáo', stored.studentUid && 'một học viên khác'],
    fileName: ['Tệp', stored.fileName],
  } as const;
  const [label, shown] = described[name];
  return { label, stored: shown };
}

type Entry = ReturnType<typeof entries.read> & ReturnType<typeof note.read>;

/** What the form says of a material. */
export interface Typed {
  readonly entry: Entry;
  readonly choices: Choices;
}

/** The form as a whole. */
export const materialFields = perActor((page) => {
  const choices = new Editing<Choices>(describeChoice, (now) =>
    page.setState((held) => {
      // A picked file, or a typed address, would be hidden and left out of the next save.
      const isGiven = held.matSource === 'url' ? entered(URL_FIELD) : pickedFile(FILE_FIELD);
      return heldAs({ ...choicesIn(held), ...now, ...(isGiven && { sourceType: held.matSource }) });
    }),
  );
  /** What the form lies over, and no field changes. */
  const standing = new Editing<{ state: string }>((_, { state }) => ({ label: 'Trạng thái', stored: state }));
  return {
    fill(draft: MaterialDraft): void {
      entries.fill(draft);
      note.fill(draft);
      choices.fill(choicesOf(draft));
      standing.fill(standingOf(draft));
    },
    fillNote: (sourceNote: string): void => note.fill({ sourceNote }),
    // The server cuts blanks and leading zeros off, and what was typed must be known again.
    read(): Entry {
      const typed = mapped({ ...entries.read(), ...note.read() }, trimmed);
      return { ...typed, sessionNo: typed.sessionNo.replace(/^0+(?=\d)/, '') };
    },
    changes(typed: Typed, stored: MaterialDraft | null): readonly Change[] {
      const { sourceNote, ...entry } = typed.entry;
      return [
        ...entries.changes(entry, stored),
        ...note.changes({ sourceNote }, stored),
        ...choices.changes(typed.choices, stored && choicesOf(stored)),
        ...standing.changes({}, stored && standingOf(stored)),
      ];
    },
    saved(): void {
      entries.saved();
      note.saved();
      choices.saved();
    },
  };
});
