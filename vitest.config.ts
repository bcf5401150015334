import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    projects: [
      {
        define: { EDITION: '"portal"' },
        test: {
          name: 'unit',
          globalSetup: ['test/support/course-tables.ts'],
          include: ['src/**/*.test.ts', 'demo/**/*.test.ts', 'host/**/*.test.ts', 'tools/**/*.test.ts'],
        },
      },
      {
        define: { EDITION: '"portal"' },
        test: {
          name: 'journeys',
          include: ['test/journeys/**/*.test.ts'],
          globalSetup: ['test/support/site.ts'],
          testTimeout: 30_000,
          hookTimeout: 30_000,
        },
      },
    ],
  },
});
