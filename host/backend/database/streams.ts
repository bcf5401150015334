/** The client's two streams: one carries its plain writes, the other every read outside a transaction. */
import { fields, list, type Unread } from '../../../src/common/record';
import { mayGet, mayQuery } from '../access/judge';
import { Rights } from '../access/rights';
import { type Backend, LostAnswer } from '../http';
import { asRefusal, denied } from '../refusal';
import type { Caller } from '../services';
import { type Change, collectionName, type StoredDocument, splitPath } from '../store/documents';
import type { Line, OpenStream, Stream } from './channels';
import { commitWrites } from './commit';
import { decodeQuery, runQuery } from './query';
import { documentPath, encodeDocument, encodeTime, splitName } from './wire';

/** The client wants a token with every answer. It is never read: a stream that comes back starts afresh. */
const token = Buffer.from('quilo').toString('base64');

export const openWrites: OpenStream = (backend, caller, line) => ({
  async receive({ streamToken, writes }) {
    if (!streamToken) line.send({ streamId: '0', streamToken: token });
    else if (list(writes).length)
      line.send({ streamToken: token, ...(await commitWrites(backend, caller, writes)) });
  },
});

export const openListen: OpenStream = (backend, caller, line) => new Listen(backend, caller, line);

/** One document or one query that a client listens to. */
interface Target {
  readonly root: string;
  readonly collection: string;
  readonly isAllowed: (who: Rights) => boolean;
  readonly paths: () => readonly string[];
  /** What the client has been told; nothing before the first answer. */
  known?: ReadonlyMap<string, StoredDocument>;
}

class Listen implements Stream {
  private readonly targets = new Map<number, Target>();
  private readonly stopWatching: () => void;

  constructor(
    private readonly backend: Backend,
    private readonly caller: Caller | null,
    private readonly line: Line,
  ) {
    this.stopWatching = backend.documents.watch((changes) => this.changed(changes));
  }

  receive({ addTarget, removeTarget }: Unread): void {
    // Nobody waits for it, so whatever it throws would otherwise end the process.
    if (addTarget) return void this.add(fields(addTarget)).catch((error) => this.line.fail(error));
    this.targets.delete(Number(removeTarget));
    this.line.send(targetChange('REMOVE', Number(removeTarget)));
  }

  close(): void {
    this.stopWatching();
    this.targets.clear();
  }

  private async add(wire: Unread): Promise<void> {
    const id = Number(wire.targetId);
    let target: Target | undefined;
    const isDropped = () => this.targets.get(id) !== target;
    this.line.send(targetChange('ADD', id));
    try {
      target = this.decodeTarget(wire);
      this.targets.set(id, target);
      const names = [collectionName(`${target.collection}/`)];
      await this.backend.probe.around({ kind: 'read', names, uid: this.caller?.uid }, () => {});
      if (isDropped()) return;
      const rows = this.news(id, target);
      // Without the reset, a client that resumes would keep the rows that have gone meanwhile.
      const current = targetChange('CURRENT', id, { resumeToken: token });
      this.line.send(targetChange('RESET', id), ...rows, current, this.snapshot());
    } catch (error) {
      if (error instanceof LostAnswer) this.line.fail(error);
      else if (!isDropped()) this.line.send(this.refuse(id, error));
    }
  }

  private decodeTarget({ query: wireQuery, documents: named }: Unread): Target {
    const { documents } = this.backend;
    if (wireQuery) {
      const { parent, structuredQuery } = fields(wireQuery);
      const query = decodeQuery(parent, fields(structuredQuery));
      return {
        root: splitName(parent).root,
        collection: query.collection,
        isAllowed: (who) => mayQuery(who, query),
        paths: () => runQuery(documents, query),
      };
    }
    const [name] = list(fields(named).documents);
    const path = documentPath(name);
    const [collection] = splitPath(path);
    return {
      root: splitName(name).root,
      collection,
      isAllowed: (who) => mayGet(who, path),
      paths: () => [path],
    };
  }

  private changed(changes: readonly Change[]): void {
    const touched = new Set(changes.map(({ path }) => splitPath(path)[0]));
    const messages = [...this.targets]
      .filter(([, { known, collection }]) => known && touched.has(collection))
      .flatMap(([id, target]) => {
        try {
          return this.news(id, target);
        } catch (error) {
          return [this.refuse(id, error)];
        }
      });
    if (messages.length) this.line.send(...messages, this.snapshot());
  }

  /** What the client does not know yet. As in the cloud, its right is judged again only when there is something to tell. */
  private news(id: number, target: Target): object[] {
    const { documents, probe } = this.backend;
    const rows = new Map<string, StoredDocument>();
    for (const path of target.paths()) {
      const stored = documents.stored(path);
      if (stored) rows.set(path, stored);
    }
    const fresh = [...rows].filter(([path, stored]) => target.known?.get(path) !== stored);
    const gone = [...(target.known?.keys() ?? [])].filter((path) => !rows.has(path));
    if (target.known && !fresh.length && !gone.length) return [];
    if (!target.isAllowed(new Rights(documents, this.caller))) throw denied();
    target.known = rows;
    probe.recordsSent(collectionName(`${target.collection}/`), fresh.length);

    const readTime = encodeTime(documents.now());
    return [
      ...fresh.map(([path, stored]) => ({
        documentChange: { document: encodeDocument(`${target.root}/${path}`, stored), targetIds: [id] },
      })),
      ...gone.map((path) => ({
        [documents.get(path) ? 'documentRemove' : 'documentDelete']: {
          document: `${target.root}/${path}`,
          removedTargetIds: [id],
          readTime,
        },
      })),
    ];
  }

  private refuse(id: number, error: unknown): object {
    const { streamCode, message } = asRefusal(error);
    this.targets.delete(id);
    return targetChange('REMOVE', id, { cause: { code: streamCode, message } });
  }

  /** Names no target, and so says that all of them stand at this time. The client shows nothing until it comes. */
  private snapshot(): object {
    return {
      targetChange: { targetIds: [], readTime: encodeTime(this.backend.documents.now()), resumeToken: token },
    };
  }
}

function targetChange(targetChangeType: string, id: number, more: object = {}): object {
  return { targetChange: { targetChangeType, targetIds: [id], ...more } };
}
