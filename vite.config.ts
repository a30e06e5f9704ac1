import { defineConfig } from 'vitest/config';
import { partials } from './vite_partials.ts';

// Imports nothing from `simulator/` or `src/`: an edit there would restart the running game.
export default defineConfig({
  root: 'src',
  base: './',
  appType: 'mpa',
  publicDir: 'assets',
  plugins: [partials()],
  test: {
    // Without this, tests outside `src` would silently not run.
    root: import.meta.dirname,
    include: ['{src,simulator,scripts}/**/*.test.ts'],
  },
});
