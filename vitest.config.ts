import react from '@vitejs/plugin-react'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findBrowser } from './scripts/browser.mjs'

/** Nobody waits for these unless something is wrong: a busy machine needs far longer than a quiet one. */
const patience = { testTimeout: 180_000, hookTimeout: 180_000, expect: { poll: { timeout: 30_000 } } }

/**
 * Rules run in Node (`*.test.ts`); what needs a page in a real Chromium (`*.test.tsx`); `tests/` runs the whole program. The last two
 * run beside each other: both mostly wait for a browser.
 */
export default defineConfig({
  plugins: [react()],
  test: {
    // An unattended run gives a test a second try, and prints that it did; on a developer's machine the first failure counts.
    retry: process.env.CI ? 1 : 0,
    setupFiles: ['tests/every-test.ts'],
    projects: [
      {
        extends: true,
        test: {
          name: 'rules',
          include: ['src/**/*.test.ts'],
          environment: 'node',
          isolate: false,
          pool: 'threads',
          ...patience,
          // A slow machine is no fault of the program.
          testTimeout: 60_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'program',
          sequence: { groupOrder: 1 },
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/build-program.ts',
          environment: 'node',
          ...patience,
          // Several programs that draw without a GPU share the processor; each step of a walk has a limit of its own.
          testTimeout: 900_000,
          // As long as a window's own steps: beside the other programs a start alone may take half a minute.
          expect: { poll: { timeout: 120_000 } },
        },
      },
      {
        extends: true,
        test: {
          name: 'views',
          sequence: { groupOrder: 1 },
          include: ['src/**/*.test.tsx'],
          setupFiles: ['tests/clean-page.ts'],
          // A window's stores live as long as its page: a sheet that one file left open would hold the keys of the next.
          isolate: true,
          env: { EVERY_HAND: process.env.EVERY_HAND },
          ...patience,
          browser: {
            enabled: true,
            fileParallelism: false,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: {
                executablePath: findBrowser() ?? undefined,
                // As the program starts it: turning pages are pictures of live ones.
                args: ['--enable-features=CanvasDrawElement'],
              },
            }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
})
