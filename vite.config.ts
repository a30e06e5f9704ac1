import { defineConfig } from 'vitest/config';
import { languageScripts } from './vite_languages.ts';
import { licenceNotices } from './vite_notices.ts';
import { partials } from './vite_partials.ts';

// Imports nothing from `simulator/` or `src/`: an edit there would restart the running game.
export default defineConfig({
  root: 'src',
  base: './',
  appType: 'mpa',
  publicDir: 'assets',
  plugins: [partials(), licenceNotices(), languageScripts()],
  test: {
    // Without this, tests outside `src` would silently not run.
    root: import.meta.dirname,
    include: ['{src,simulator,scripts}/**/*.test.ts'],
    // Only there to end a test that hangs: a busy machine must not fail one.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
