import type { Feature } from '../portal';

/** The attendance sheet, by learner. */
interface State {
  readonly attend: Readonly<Record<string, string>>;
  readonly gvAttNote: Readonly<Record<string, string>>;
  /** The sheet as it was last loaded. */
  readonly gvAttBase: Readonly<Record<string, { readonly status: string; readonly note: string }>>;
  readonly gvAttBusy: boolean;
}

export const state: State = { attend: {}, gvAttNote: {}, gvAttBase: {}, gvAttBusy: false };

export const pageInput: Feature['pageInput'] = {
  isUnsaved: (page) => page.gvAttendanceDirty(),
  isSaving: ({ state }) => state.gvAttBusy,
  discarded({ state }) {
    const column = (name: 'status' | 'note') =>
      Object.fromEntries(Object.entries(state.gvAttBase).map(([uid, mark]) => [uid, mark[name]]));
    return { attend: column('status'), gvAttNote: column('note') };
  },
};
