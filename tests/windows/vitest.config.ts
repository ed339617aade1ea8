import { defineConfig } from 'vitest/config'

/** `npm run test:windows`. One file: its tests share a wine, which takes long to set up. */
export default defineConfig({
  test: {
    root: '.',
    include: ['tests/windows/*.wine.ts'],
    globalSetup: 'tests/build-program.ts',
    retry: process.env.CI ? 1 : 0,
    testTimeout: 400_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 120_000, interval: 200 } },
  },
})
