import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations, ListedMaterial } from '../../../provider/contract';
import type { ClassRecord } from '../../../records';
import { classIdOf, keptRows, spansClasses } from '../../frame/rights/class-rows';
import { type Flight, isUnderWay } from '../../kit/load';
import { type IsOutdated, readNow, unread } from '../../kit/outdated';
import type { Dropped, Patch, Portal } from '../../portal';
import type { ListScope } from '../context/lists';

/** The materials on the page. One list at a time, for every role. */
interface State {
  /** The class whose materials are loaded, or a key that spans classes. */
  readonly fbMaterialsClass: string;
  readonly fbMaterials: readonly ListedMaterial[] | null;
  readonly matListErr: string;
}

export const state: State = { fbMaterialsClass: '', fbMaterials: null, matListErr: '' };

interface Fields {
  /** The classes that this user has lost; `OEMatCtx` keeps the list and opens no file of them. */
  _matLostClasses: Record<string, 1>;
  _matListInflight: Flight | null;
  _isMatListOutdated: IsOutdated;
}

export const fields: Fields = { _matLostClasses: {}, _matListInflight: null, _isMatListOutdated: unread };

export const methods = {
  /** For `updated`: reads what isn't held yet. The key is a class's code, `ph:<child>`, or empty for the store. */
  wantMaterials(this: Portal, key: string): void {
    const { fbMaterials, fbMaterialsClass, fbClasses, lmsSchedRows, phSchedRows } = this.state;
    // The server tells with each material whether its lesson has ended.
    const lessons = filled(this.myRole() === 'ph' ? phSchedRows : lmsSchedRows);
    const isHeld = fbMaterials !== null && fbMaterialsClass === key && !this._isMatListOutdated(lessons);
    if (isHeld || !this.signedUser() || isUnderWay(this._matListInflight, key)) return;
    this._isMatListOutdated = readNow(this);
    if (!key.startsWith('ph:')) this.loadMaterials(key);
    else if (fbClasses) this.loadPhMaterials();
  },

  /** Reads the list of a class again, or without one that of the store. */
  async loadMaterials(this: Portal, classId: ClassRecord['code']): Promise<void> {
    if (!classId && this.isAdminNow()) {
      this.loadAdminMatPage('same');
      this.loadAdminMatCounts(this.state.fbMaterials !== null);
      return;
    }
    const programId = this.classOf(classId)?.programId || this.state.lmsProgramId;
    await readList(this, classId, { kind: classId ? 'class' : 'admin', classId }, async (data) => ({
      rows: await (classId ? data.listMaterials({ classId, programId }) : teachersStore(this, data)),
    }));
  },

  async loadPhMaterials(this: Portal): Promise<void> {
    const { phChild: child, fbClasses } = this.state;
    if (!child) return this.setState({ ...state, fbMaterials: [], fbMaterialsClass: 'ph:' });
    await readList(this, `ph:${child}`, { kind: 'ph', child }, async (data, context) => {
      const packs = filled(fbClasses).map((row) =>
        data.listMaterials({ classId: classIdOf(row) }).then(
          (rows) => ({ rows }),
          (error) => ({ errorKind: context.notePhClassError(error) }),
        ),
      );
      const folded = context.foldPhMaterials<ListedMaterial>(await Promise.all(packs));
      if (!folded.ok) throw folded.error;
      return folded;
    });
  },

  async retryMaterials(this: Portal): Promise<void> {
    const { page, gvClass, lmsClassId } = this.state;
    if (this.myRole() === 'ph' || page === 'phHome') return this.loadPhMaterials();
    if (page === 'adminMaterials') return this.loadMaterials('');
    const classId = page === 'gvClass' || page === 'gvSession' ? gvClass : lmsClassId;
    if (classId) await this.loadMaterials(classId);
  },

  /** Closes the opened materials of classes that are no longer allowed. */
  gopMoMatQuyen(this: Portal, allowed: readonly string[], removed: readonly string[]): object {
    const isKnownEmpty = allowed.length === 0;
    const scrubbed = globalThis.OEMatCtx?.scrubLostOpens(this, allowed, isKnownEmpty, removed);
    for (const href of scrubbed?.hrefs ?? []) globalThis.OEAuth?.revokeOpenBlob(href);
    return scrubbed?.patch ?? {};
  },
};

/** The cloud lists a teacher's materials only class by class. Classes of one programme share some, which come once. */
async function teachersStore(page: Portal, data: DataOperations): Promise<readonly ListedMaterial[]> {
  const all = await data.listMaterials({});
  if (all.length > 0) return all;
  const classes = page.state.fbClasses ?? (await data.myClasses());
  const lists = classes.map((row) =>
    data.listMaterials({ classId: classIdOf(row), programId: text(row.programId) }),
  );
  return [...new Map((await Promise.all(lists)).flat().map((row) => [row.id, row])).values()];
}

type Context = NonNullable<typeof globalThis.OEMatCtx>;

interface Listed {
  readonly rows: readonly ListedMaterial[];
  readonly notice?: string;
  readonly partial?: boolean;
}

async function readList(
  page: Portal,
  key: string,
  scope: ListScope,
  ask: (data: DataOperations, context: Context) => Promise<Listed>,
): Promise<void> {
  const data = globalThis.OEAuth?.data;
  const context = globalThis.OEMatCtx;
  if (!data || !context) {
    const said = 'Chưa nối được danh sách học liệu.';
    return page.setState({ fbMaterials: [], fbMaterialsClass: key, matListErr: said, classMatNotice: said });
  }
  const ticket = context.beginList(page, scope);
  const flight = { key, still: () => context.listLive(page, ticket) };
  page._matListInflight = flight;
  page.setState((now) => (now.fbMaterialsClass === key ? null : state));
  try {
    const { rows, notice, partial } = await ask(data, context);
    context.applyList(page, ticket, rows, notice, { partial });
  } catch (error) {
    const { fbMaterials, fbMaterialsClass } = page.state;
    const { applied } = context.applyListError(page, ticket, error);
    // What was read before stays in sight, unless it is no longer theirs to see.
    const stands = fbMaterialsClass === key && context.notePhClassError(error) === 'failed';
    if (applied && stands && fbMaterials) page.setState({ fbMaterials });
  }
  if (page._matListInflight === flight) page._matListInflight = null;
}

export function classesAllowed(page: Portal, allowed: readonly string[]): Dropped | undefined {
  const { fbMaterialsClass: key, fbMaterials } = page.state;
  if (!key || allowed.includes(key)) return undefined;
  if (!spansClasses(key)) return { lost: key, patch: { ...state, ...page.gopMoMatQuyen(allowed, [key]) } };
  const kept = fbMaterials && keptRows(fbMaterials, allowed);
  if (!kept || kept.length === fbMaterials.length) return undefined;
  const removed = fbMaterials.flatMap((row) => (kept.includes(row) ? [] : [text(row.classId)]));
  return { patch: { fbMaterials: kept, ...page.gopMoMatQuyen(allowed, removed) } };
}

/**
 * A class that is back may be read again, also one that only another child had lost. The list of a class that stays is
 * merely outdated: somebody may be choosing from it.
 */
export function classesChanged(page: Portal, classes: readonly string[]): void {
  page._matListInflight = null;
  const stays = classes.includes(page.state.fbMaterialsClass);
  page.setState({ ...(!stays && state), ...page.gopMoMatQuyen(classes, []) });
}

export function loadsOutdated(page: Portal): undefined {
  globalThis.OEMatCtx?.invalidate(page);
}

export function mounted(page: Portal): () => void {
  return () => loadsOutdated(page);
}

export function actorChanged(page: Portal): Patch {
  loadsOutdated(page);
  return childChanged();
}

export const childChanged = (): Patch => ({ ...state, ...globalThis.OEMatCtx?.droppedOpenPatch() });
