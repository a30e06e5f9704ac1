// Installs what a command of this project needs and the machine lacks.
// Runs before every command, so it must be quick when there is nothing to do.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { findChromium } from './chromium.mjs';

const root = resolve(import.meta.dirname, '..');

function installPackages() {
  const stamp = resolve(root, 'node_modules/.installed');
  const wanted = createHash('sha256')
    .update(readFileSync(resolve(root, 'package-lock.json')))
    .update(process.version)
    .digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  console.log('Installing packages …');
  execFileSync('npm', ['ci'], { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' });
  writeFileSync(stamp, wanted);
}

function installChromium() {
  if (findChromium()) return;
  if (existsSync('/usr/bin/apt-get') && process.getuid?.() === 0) {
    console.log('Installing Chromium for the browser tests …');
    const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
    try {
      execFileSync('apt-get', ['update'], options);
      execFileSync('apt-get', ['install', '-y', 'chromium'], options);
    } catch (error) {
      console.error(String(error));
    }
    if (findChromium()) return;
  }
  console.error(
    'The browser tests need Chromium. Install it (on Debian: apt-get install chromium), ' +
      'or set CHROMIUM to the path of a Chromium or Chrome.',
  );
  process.exit(1);
}

installPackages();
if (process.argv.includes('--browser')) installChromium();
