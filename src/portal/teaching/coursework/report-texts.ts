/** What a teacher writes into a report. There is one for each class, learner and period, and the form shows it. */

import { Editing } from '../../../common/editing';
import { type Change, newsIn } from '../../../common/edits';
import { text } from '../../../common/text';
import type { DataOperations, Row } from '../../../provider/contract';
import type { ProgressReport } from '../../../records';
import { perActor } from '../../kit/actor';
import { deviceTime } from './wording';

export const blank = { from: '', to: '', strengths: '', improve: '', suggest: '' };
export type Texts = Readonly<typeof blank>;

export type Subject = Pick<ProgressReport, 'classId' | 'studentUid' | 'periodKey'>;

const labels: Texts = {
  from: 'Từ ngày',
  to: 'Đến ngày',
  strengths: 'Điểm mạnh',
  improve: 'Cần cải thiện',
  suggest: 'Đề xuất',
};

export const isAbout =
  ({ classId, studentUid, periodKey }: Subject) =>
  (report: Row<ProgressReport>): boolean =>
    report.classId === classId && report.studentUid === studentUid && report.periodKey === periodKey;

export const readReport = async (data: DataOperations, subject: Subject) =>
  (await data.listReports({ classId: subject.classId })).find(isAbout(subject));

function textsOf(report: Row<ProgressReport>): Texts {
  const dayOf = (ms: number | null | undefined) => deviceTime(ms).slice(0, 10);
  return {
    from: dayOf(report.fromMs),
    to: dayOf(report.toMs),
    strengths: text(report.strengths),
    improve: text(report.improve),
    suggest: text(report.suggest),
  };
}

export const reportTexts = perActor((page) => {
  const describe = (name: keyof Texts, stored: Texts): Change => ({
    label: labels[name],
    stored: stored[name],
  });
  const editing = new Editing<Texts>(describe, (now) =>
    page.setState(({ prForm }) => ({ prForm: { ...prForm, ...now } })),
  );
  /** The stored report that the form shows, or the subject that has none. */
  let shown: { readonly id: string; readonly report?: Row<ProgressReport> | undefined } = { id: '' };
  /** Texts of the chosen report that never stood on the screen: the form keeps what was typed before. */
  let covered: readonly Change[] = [];
  return {
    covered: (): readonly Change[] => covered,

    /** An empty form, which then follows its subject. */
    begin(): void {
      shown = { id: '' };
      covered = [];
      editing.fill(blank);
    },

    /** What the form shows once its subject, or the report about it, has changed; null while both are the same. */
    follow(typed: Texts, subject: Subject, report: Row<ProgressReport> | undefined): Texts | null {
      const id = report?.id ?? JSON.stringify(subject);
      if (shown.id === id && shown.report === report) return null;
      const isChosen = shown.id !== id;
      shown = { id, report };
      const stored = report ? textsOf(report) : blank;
      const texts = editing.follow(typed, stored);
      if (isChosen)
        covered = newsIn<Texts>(stored, texts)
          .filter((name) => stored[name])
          .map((name) => describe(name, stored));
      // What the teacher has typed before choosing the learner takes the place of their own draft, not of a colleague's.
      // The device's records don't name their writer.
      const uid = page.signedUser()?.uid;
      if (isChosen && (report?.byUid || uid) === uid) editing.fill(stored);
      return texts;
    },

    changes: (typed: Texts, report: Row<ProgressReport> | undefined): readonly Change[] =>
      editing.changes(typed, report ? textsOf(report) : null),

    saved(): void {
      covered = [];
      editing.saved();
    },
  };
});
