import { defineConfig } from '@playwright/test';
import { launchOptions } from './scripts/chromium.mjs';
import { HAS_OWN_ADDRESSES } from './simulator/own_address';

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.e2e.ts',
  fullyParallel: true,
  workers: HAS_OWN_ADDRESSES ? '75%' : 1,
  forbidOnly: Boolean(process.env.CI),
  // A journey that passes only at a further try is listed as flaky, and wants mending.
  retries: process.env.CI ? 2 : 0,
  // Only there to end a journey that hangs: a busy machine must not fail one.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  globalSetup: './tests/build_pages.ts',
  use: {
    launchOptions: launchOptions(),
    // Recording takes as long as half the journey. To watch one: npx playwright test --trace on FILE
    trace: 'on-first-retry',
  },
});
