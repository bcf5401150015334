/** What the client asks for outside its streams: the reads and the commit of a transaction, and counts. */
import { fields, list, type Unread } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { mayGet, mayQuery } from '../access/judge';
import { Rights } from '../access/rights';
import { type Asked, type Backend, readJson, sendJson } from '../http';
import { atMost, denied, malformed } from '../refusal';
import type { Caller } from '../services';
import { collectionName } from '../store/documents';
import { commitWrites } from './commit';
import { decodeQuery, runQuery } from './query';
import { documentPath, encodeDocument, encodeTime, encodeValue } from './wire';

/**
 * Any verb other than the first two is taken for a count, and only that uses `parent`. A caller
 * may be null here: each branch judges the rights itself.
 */
export async function answerDatabase(backend: Backend, asked: Asked, parent: string, verb: string) {
  const { request, response, caller } = asked;
  const body = await readJson(request);
  if (verb === 'commit') sendJson(response, await commitWrites(backend, caller, body.writes));
  else if (verb === 'batchGet') sendJson(response, await getAll(backend, caller, body.documents));
  else sendJson(response, await count(backend, caller, parent, fields(body.structuredAggregationQuery)));
}

/**
 * All or nothing: one document that the caller may not read refuses the whole request. Rights are
 * judged before any document is looked up for the answer, so a denial does not tell which ones
 * exist.
 */
function getAll({ documents, probe }: Backend, caller: Caller | null, wire: unknown) {
  const names = atMost(100, wire, 'documents in one read').map(text);
  const paths = names.map(documentPath);
  return probe.around({ kind: 'read', names: paths.map(collectionName), uid: caller?.uid }, () => {
    const who = new Rights(documents, caller);
    if (!paths.every((path) => mayGet(who, path))) throw denied();
    const readTime = encodeTime(documents.now());
    // Goes over the names as sent, because the answer repeats them in full and a path has lost its
    // root.
    return names.map((name) => {
      const path = documentPath(name);
      const stored = documents.stored(path);
      // Missing documents are answered too, but do not count as records sent.
      if (stored) probe.recordsSent(collectionName(path), 1);
      return stored ? { found: encodeDocument(name, stored), readTime } : { missing: name, readTime };
    });
  });
}

/**
 * The query and the aggregations are decoded before the probe is called, so a malformed request
 * never reaches it.
 */
function count({ documents, probe }: Backend, caller: Caller | null, parent: string, wire: Unread) {
  const query = decodeQuery(parent, fields(wire.structuredQuery));
  const aggregations = list(wire.aggregations).map(fields);
  if (!aggregations.every((aggregation) => aggregation.count))
    throw malformed('The local backend only counts.');
  return probe.around(
    { kind: 'read', names: [collectionName(`${query.collection}/`)], uid: caller?.uid },
    () => {
      // Judged on the query itself, before it is run.
      if (!mayQuery(new Rights(documents, caller), query)) throw denied();
      // Counts the rows left after filters, cursors and limit: a query limited to 10 never counts
      // more than 10.
      const total = encodeValue(runQuery(documents, query).length);
      // Every aggregation is a count over the same query, so all aliases share one total.
      const aggregateFields = Object.fromEntries(aggregations.map(({ alias }) => [alias, total]));
      return [{ result: { aggregateFields }, readTime: encodeTime(documents.now()) }];
    },
  );
}
