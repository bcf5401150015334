/** Opens a material into one of the page's three places, each of which holds the file that was last opened there. */
import { webLink } from '../../../common/file-types';
import { fields as fieldsOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations, ListedMaterial, OpenedMaterial } from '../../../provider/contract';
import type { Assignment, ClassRecord } from '../../../records';
import type { Still } from '../../kit/load';
import { canFramePdf, PDF_ELSEWHERE } from '../../kit/pdf-frame';
import type { Patch, Portal } from '../../portal';
import type { OpenResult } from '../context/opening';
import { slotOf } from '../context/slots';

export type Destination = 'admin' | 'class' | 'lesson';

type Prefix = 'mat' | 'classMat' | 'lessonMat';
const members = [
  'OpenHref',
  'OpenTitle',
  'OpenClassId',
  'OpenMatId',
  'OpenMime',
  'OpenName',
  'OpenBusyId',
  'FailId',
  'FailText',
] as const;

type Slot<Of extends Prefix> = Readonly<Record<`${Of}${(typeof members)[number]}`, string>>;

function emptySlot<Of extends Prefix>(prefix: Of): Slot<Of>;
function emptySlot(prefix: Prefix): object {
  return Object.fromEntries(members.map((member) => [prefix + member, '']));
}

export const state = {
  ...emptySlot('mat'),
  ...emptySlot('classMat'),
  ...emptySlot('lessonMat'),
  /** The line of the store, and that of every other page. */
  matNotice: '',
  classMatNotice: '',
};

interface Fields {
  /** What was last begun in each place. */
  _matOpening: Partial<Record<Destination, object>>;
}

export const fields: Fields = { _matOpening: {} };

export const methods = {
  /** Answers the handler of the row's button. */
  openPublishedMaterial(this: Portal, row: ListedMaterial, destination: Destination): () => Promise<void> {
    return async () => {
      // A web address needs nothing of the provider, and the offline one has no answer for it.
      const link = row.sourceType === 'url' ? webLink(row.url) : '';
      const opened = await open(this, row, destination, 'Mở', async (data, still) =>
        link
          ? { mode: 'url', ephemeral: false, href: link, title: text(row.title) }
          : data.openMaterial(row, still),
      );
      if (!opened) return;
      const { href = '', type } = opened.result;
      const isPdf = href.startsWith('blob:') && /^application\/pdf/i.test(row.contentType || text(type));
      if (destination === 'admin')
        reveal(this, `[data-admin-mat-preview="${CSS.escape(row.id)}"]`, opened.still);
      else if (isPdf) openInNewTab(href);
      // The player or picture stands above the list, which may be longer than the screen.
      else reveal(this, `.mat-preview:has(a[href="${CSS.escape(href)}"])`, opened.still);
    };
  },

  openAssignmentMaterial(
    this: Portal,
    classId: ClassRecord['code'],
    assignmentId: Assignment['id'],
    title?: string,
  ): () => Promise<void> {
    return async () => {
      const row = { id: assignmentId, classId, title: title || 'Đề bài', opaque: true } as const;
      await open(this, row, 'class', 'Xem đề', (data, still) =>
        data.openAssignmentMaterial(classId, assignmentId, still),
      );
    };
  },

  /** For a page that moves to another class or lesson: what is open, or on its way, goes. The caller sets the answer. */
  dropOpenedMaterials(this: Portal): Patch {
    globalThis.OEMatCtx?.invalidate(this);
    for (const href of [this.state.classMatOpenHref, this.state.lessonMatOpenHref])
      if (href.startsWith('blob:')) globalThis.OEAuth?.revokeOpenBlob(href);
    return { ...emptySlot('classMat'), ...emptySlot('lessonMat'), classMatNotice: '' };
  },

  /** How the open button of one row looks, and what stands beside it. */
  openChrome(this: Portal, destination: Destination, rowId: string) {
    const slot = slotOf(destination);
    const now = fieldsOf(this.state);
    const {
      label = 'Mở',
      status = '',
      href = '',
      ready = false,
      busy = false,
    } = globalThis.OEMatCtx?.rowOpenChrome(rowId, {
      busyId: now[slot.busyId],
      openId: now[slot.materialId],
      href: now[slot.href],
      failId: now[slot.failId],
      error: now[slot.failText],
    }) ?? {};
    return {
      openLabel: label,
      openStatus: status,
      openHref: href || '#',
      openReady: ready,
      openBusy: busy,
      openStatusOn: status !== '' && !ready,
    };
  },

  /** For the part `material-preview`; null while nothing is open there. */
  matPreviewVals(this: Portal, prefix: Prefix) {
    const href = this.state[`${prefix}OpenHref`];
    if (!href) return null;
    const mime = this.state[`${prefix}OpenMime`];
    const name = this.state[`${prefix}OpenName`];
    const rules = globalThis.OER4;
    // A browser saves a table in place of showing it, and leaves its frame empty.
    const ours = rules?.mimeOf(mime, name) === 'text/csv' ? 'other' : rules?.previewKind(mime, name);
    // The server doesn't always say beforehand that a material is a link; what is not our own file is never embedded.
    const kind = href.startsWith('blob:') ? (ours ?? 'other') : 'url';
    const isElsewhere = kind === 'pdf' && !canFramePdf();
    return {
      href,
      kind,
      title: this.state[`${prefix}OpenTitle`] || 'học liệu',
      // A new frame for each file: another address in the same one would be a step for the browser's Back.
      frames: (kind === 'pdf' && !isElsewhere) || kind === 'text' ? [{ key: href, href }] : [],
      download: kind === 'url' ? '' : name || 'tai-lieu',
      note: isElsewhere ? `${PDF_ELSEWHERE} Bấm Mở hoặc Tải về.` : (rules?.PREVIEW_NOTE[kind] ?? ''),
    };
  },
};

async function open(
  page: Portal,
  row: ListedMaterial,
  destination: Destination,
  button: string,
  ask: (data: DataOperations, still: Still) => Promise<OpenedMaterial>,
) {
  const provider = globalThis.OEAuth;
  const context = globalThis.OEMatCtx;
  if (!provider?.data || !context) {
    page.setState({
      [slotOf(destination).notice]: `Chưa nối được cổng học liệu. Tải lại trang rồi bấm ${button}.`,
    });
    return null;
  }
  const ticket = context.beginOpen(page, destination, row);
  const still = () => context.openLive(page, ticket);
  // Its class may be lost meanwhile: then the row waits for nothing any more.
  const givenUp = () => {
    if (page._matOpening[destination] === ticket) page.setState({ [slotOf(destination).busyId]: '' });
    return null;
  };
  page._matOpening[destination] = ticket;
  page.setState(context.pendingOpenPatch(destination, ticket));
  try {
    const result = resultOf(await ask(provider.data, still));
    const { applied } = context.applyOpen(page, ticket, result, (href) => provider.revokeOpenBlob(href));
    return applied ? { result, still } : givenUp();
  } catch (error) {
    return context.applyOpenError(page, ticket, error).applied ? null : givenUp();
  }
}

function resultOf(opened: OpenedMaterial): OpenResult {
  return opened.mode === 'external' ? { href: opened.url, title: opened.title, ephemeral: false } : opened;
}

/** Through a link, which the app's file handler sees and a popup blocker lets pass. */
function openInNewTab(href: string): void {
  const link = Object.assign(document.createElement('a'), { href, target: '_blank', rel: 'noopener' });
  link.dataset.oeOpenResult = '';
  document.body.append(link);
  link.click();
  link.remove();
}

/** The preview stands after the next render, and a player's bar a frame after that. */
function reveal(page: Portal, preview: string, still: Still): void {
  const scroll = () => {
    if (still()) document.querySelector(preview)?.scrollIntoView({ block: 'nearest', inline: 'start' });
  };
  page.forceUpdate(() => requestAnimationFrame(() => requestAnimationFrame(scroll)));
}

export const childChanged = (): Patch => state;
