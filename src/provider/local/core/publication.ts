import type { Unread } from '../../../common/record';
import type { Core } from './core';

/** The fields that show a record to families or take it back. */
export function publication(core: Core, stored: Unread | undefined, on: boolean): Unread {
  return {
    published: on,
    status: on ? 'published' : 'draft',
    ...(on && { publishedAtMs: publishedSince(core, stored) }),
  };
}

/** Periods sort work by the day it was published, so a record that is saved again while it shows keeps that day. */
export function publishedSince(core: Core, stored: Unread | undefined): unknown {
  const shows = stored?.status === 'published' && stored.published !== false;
  return (shows && stored.publishedAtMs) || core.environment.now();
}
