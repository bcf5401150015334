import { fields, isRecord } from '../../../common/record';
import { text, trimmed } from '../../../common/text';

interface Fact {
  readonly verified: boolean;
  readonly evidence: string;
}

const unconfirmed: Fact = { verified: false, evidence: '' };

/** What the website may claim of the centre. */
const facts = {
  hotline: unconfirmed,
  email: unconfirmed,
  partnerEmail: unconfirmed,
  talentEmail: unconfirmed,
  hq: unconfirmed,
  zalo: unconfirmed,
  social: unconfirmed,
  campuses: unconfirmed,
  prices: unconfirmed,
  promos: unconfirmed,
  includedExtras: unconfirmed,
  partners: unconfirmed,
  stats: unconfirmed,
  history: unconfirmed,
  jobs: unconfirmed,
  newsEvents: unconfirmed,
  // Who receives the website's forms. The editor does not offer it, so the forms stay closed.
  intake: unconfirmed,
  callback: unconfirmed,
  classSize: unconfirmed,
  teachers: unconfirmed,
};

export type Facts = typeof facts;

export function defaultFacts(): Facts {
  return mergeFacts(null);
}

/** The stored flags over the defaults; flags of unknown facts are dropped. */
export function mergeFacts(over: unknown): Facts {
  const given = fields(over);
  const merged = { ...facts };
  for (const key of keysOf(merged)) {
    const { verified, evidence } = fields(given[key]);
    merged[key] = { verified: verified === true, evidence: text(evidence) };
  }
  return merged;
}

function keysOf(record: Facts): (keyof Facts)[] {
  const isFact = (key: string): key is keyof Facts => Object.hasOwn(facts, key);
  return Object.keys(record).filter(isFact);
}

/** A flag without evidence confirms nothing. */
export function isConfirmed(fact: unknown): boolean {
  return isRecord(fact) && fact.verified === true && trimmed(fact.evidence) !== '';
}
