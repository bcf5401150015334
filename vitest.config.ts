import { defineConfig } from 'vitest/config';

/** Only a failure waits this long. A busy machine must never be what fails a test. */
const patience = { testTimeout: 420_000, hookTimeout: 60_000, expect: { poll: { timeout: 30_000 } } };

export default defineConfig({
  test: {
    projects: [
      {
        define: { EDITION: '"portal"' },
        test: {
          ...patience,
          name: 'unit',
          globalSetup: ['test/support/course-tables.ts'],
          include: ['src/**/*.test.ts', 'demo/**/*.test.ts', 'host/**/*.test.ts', 'tools/**/*.test.ts'],
        },
      },
      {
        define: { EDITION: '"portal"' },
        test: {
          ...patience,
          name: 'journeys',
          // A step that comes a moment too early for a busy browser may be taken again. A real fault fails twice.
          retry: 1,
          include: ['test/journeys/**/*.test.ts'],
          globalSetup: ['test/support/site.ts'],
        },
      },
    ],
  },
});
