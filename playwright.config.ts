import { defineConfig } from '@playwright/test';
import { launchOptions } from './scripts/chromium.mjs';

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.e2e.ts',
  fullyParallel: true,
  workers: 4,
  forbidOnly: Boolean(process.env.CI),
  // A journey that passes only at a further try is listed as flaky, and wants mending.
  retries: process.env.CI ? 2 : 0,
  timeout: 60_000,
  globalSetup: './tests/build_pages.ts',
  use: {
    launchOptions: launchOptions(),
    trace: 'retain-on-failure',
  },
});
