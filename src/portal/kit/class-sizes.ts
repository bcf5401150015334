import type { DataOperations } from '../../provider/contract';
import type { ClassRecord } from '../../records';
import type { Portal } from '../portal';

type Sizes = Readonly<Record<ClassRecord['code'], number>>;

/** How many learn in each class. The class record names only those with an account. Null while the server still counts. */
export async function classSizes(
  data: DataOperations,
  codes: readonly ClassRecord['code'][],
  page: Portal,
): Promise<Sizes | null> {
  if (page.isAdminNow()) return (await data.aggState())?.enrollReady ? data.classSeatsFor(codes) : null;
  const sizes = codes.map(
    async (code) => [code, (await data.classRosterPage(code, 'current')).active] as const,
  );
  return Object.fromEntries(await Promise.all(sizes));
}
