// Installs what a command of this project needs and the machine lacks.
// Runs before every command, so it must be quick when there is nothing to do.
import { execFileSync, execSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { findChromium, HEADLESS_SHELL } from './chromium.mjs';

const root = resolve(import.meta.dirname, '..');

/** Waits while another command installs: two at once would spoil each other's packages. */
function waitForTurn() {
  const lock = resolve(root, '.scratch/installing');
  mkdirSync(resolve(root, '.scratch'), { recursive: true });
  for (;;) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' });
      return () => rmSync(lock, { force: true });
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
    }
    if (!isRunning(lock)) rmSync(lock, { force: true });
    else Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
  }
}

/** Whether the process that left a lock still lives. */
function isRunning(lock) {
  try {
    const owner = Number(readFileSync(lock, 'utf8'));
    // The owner's number is written just after the file is made.
    return !owner || process.kill(owner, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
}

function installPackages() {
  const stamp = resolve(root, 'node_modules/.installed');
  const wanted = createHash('sha256')
    .update(readFileSync(resolve(root, 'package-lock.json')))
    .update(process.version)
    .digest('hex');
  const isCurrent = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted;
  if (isCurrent()) return;
  const done = waitForTurn();
  try {
    if (isCurrent()) return;
    console.log('Installing packages …');
    // An installation that breaks off leaves neither the old packages nor the new ones.
    rmSync(stamp, { force: true });
    // As one line for the shell: on Windows npm is no program, but a script.
    execSync('npm ci', { cwd: root, stdio: 'inherit' });
    writeFileSync(stamp, wanted);
  } catch (error) {
    console.error(`The packages could not be installed. ${error.message}`);
    // Windows lets nobody replace the files of a running program (EPERM).
    if (process.platform === 'win32') console.error('End npm start first, if it is running.');
    process.exitCode = 1;
  } finally {
    done();
  }
}

function installChromium() {
  const found = findChromium();
  // Any Chromium will do; CI, which runs all journeys each time, gets the quickest.
  if (found && (!process.env.CI || process.env.CHROMIUM || found.endsWith(HEADLESS_SHELL))) return;
  if (existsSync('/usr/bin/apt-get') && process.getuid?.() === 0) {
    console.log('Installing Chromium for the browser tests …');
    const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
    try {
      execFileSync('apt-get', ['update'], options);
      execFileSync('apt-get', ['install', '-y', HEADLESS_SHELL, 'fonts-liberation'], options);
    } catch (error) {
      console.error(String(error));
    }
  }
  if (findChromium()) return;
  console.error(
    'The browser tests need Chromium. Install it (on Debian: apt-get install chromium), ' +
      'or set CHROMIUM to the path of a Chromium or Chrome.',
  );
  process.exit(1);
}

installPackages();
if (process.argv.includes('--browser') && !process.exitCode) installChromium();
