import { collapsed, fold, text } from '../../../common/text';
import { type CourseItem, type CourseSession, isVerified, type SessionNumber } from './items';

/** "Unit3" is found by "unit 3", and the other way round. */
const searchable = (value: unknown): string => collapsed(fold(value).replace(/([a-z])(\d)/g, '$1 $2'));

export function filterSessions<Session extends CourseSession>(
  sessions: readonly Session[],
  query: string,
): readonly Session[] {
  const wanted = searchable(query);
  if (!wanted) return sessions;
  const [, number] = /^(?:buoi ?)?(\d+)$/.exec(wanted) ?? [];
  if (number) return sessions.filter(({ no }) => no === Number(number));
  return sessions.filter(({ no, summary }) =>
    searchable([`Buổi ${no}`, summary?.topic, summary?.content].join(' ')).includes(wanted),
  );
}

/** What the curriculum sheet says of a session. The children's courses have their columns one further left. */
export function sessionOverview(
  programId: string,
  session: CourseSession | null | undefined,
): { topics: string[]; contents: string[] } {
  const [topics, contents] = /^P(0[1-9]|1[0-3])$/.test(programId) ? ['C', 'D'] : ['D', 'E'];
  const column = (letter: string): string[] => {
    const cells = (session?.sourceRows ?? []).map(({ content }) =>
      text(content?.[letter])
        .replace(/\[nguồn đã đối chiếu trong kho\]/g, '')
        .trim(),
    );
    return [...new Set(cells.filter(Boolean))];
  };
  return { topics: column(topics), contents: column(contents) };
}

/** Without the books of which the session has its own pages. */
export function sessionDocuments<Item extends CourseItem>(
  items: readonly Item[],
  sessionNo: SessionNumber,
): readonly Item[] {
  const session = Number(sessionNo);
  if (!(session > 0)) return items;
  const verified = new Set(items.filter(isVerified).map(({ id }) => id));
  return items.filter(({ id }) => !verified.has(`lesson-excerpt-${id}-${session}`));
}
