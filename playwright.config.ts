import { defineConfig } from '@playwright/test'

export default defineConfig({
  testDir: 'e2e/journeys',
  testMatch: '*.journey.ts',
  fullyParallel: true,
  // each is a browser with several phones: more of them only wait for the processor
  workers: 5,
  retries: process.env.CI ? 1 : 0,
  // a journey of four people takes minutes on a busy machine; each of its steps has a limit of its own
  timeout: 300_000,
  expect: { timeout: 15_000 },
  reporter: [['list'], ['json', { outputFile: `test-results/${process.env.REPORT ?? 'journeys'}.json` }]],
  outputDir: 'test-results/journeys',
  use: {
    // what is not there to be tapped says so soon, however long the journey may take
    actionTimeout: 20_000,
    launchOptions: {
      executablePath: process.env.CHROMIUM,
      // no look-ups outside, a camera that shows a test picture
      args: ['--disable-background-networking', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    },
    screenshot: 'only-on-failure',
    trace: 'on-first-retry',
  },
})
