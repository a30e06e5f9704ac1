// Installs what a command of this project needs and the machine lacks.
// Runs before every command, so it must be quick when there is nothing to do.
import { execFileSync, spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { findChromium, HEADLESS_SHELL } from './chromium.mjs';

const fileOf = (name) => fileURLToPath(new URL(`../${name}`, import.meta.url));

/** Refuses a Node.js for which npm would leave out some packages, and the tools then blame the lock file. */
function checkNode() {
  const { engines } = JSON.parse(readFileSync(fileOf('package.json'), 'utf8'));
  const [major, minor] = process.versions.node.split('.').map(Number);
  const fits = engines.node.split(' || ').some((range) => {
    const [fromMajor, fromMinor] = range.match(/\d+/g).map(Number);
    return major === fromMajor ? minor >= fromMinor : major > fromMajor && range.startsWith('>=');
  });
  if (fits) return;
  console.error(`This is Node.js ${process.versions.node}, but Varnokit needs ${engines.node}.`);
  process.exit(1);
}

/** Milliseconds after which a lock that nobody has renewed was left by an installation that was killed. */
const ABANDONED = 10_000;

/** Waits while another command installs: two at once would spoil each other's packages. */
async function waitForTurn() {
  const lock = fileOf('.scratch/installing');
  mkdirSync(fileOf('.scratch'), { recursive: true });
  for (;;) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' });
      break;
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
    }
    const renewed = statSync(lock, { throwIfNoEntry: false })?.mtimeMs;
    if (renewed && Date.now() - renewed > ABANDONED) rmSync(lock, { force: true });
    else await wait(500);
  }
  const renewal = setInterval(() => writeFileSync(lock, String(process.pid)), 1000);
  return () => {
    clearInterval(renewal);
    rmSync(lock, { force: true });
  };
}

async function installPackages() {
  const stamp = fileOf('node_modules/.installed');
  const wanted = createHash('sha256')
    .update(readFileSync(fileOf('package-lock.json')))
    .update(process.version)
    .digest('hex');
  const isCurrent = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted;
  if (isCurrent()) return;
  const done = await waitForTurn();
  try {
    if (isCurrent()) return;
    console.log('Installing packages …');
    // An installation that breaks off leaves neither the old packages nor the new ones.
    rmSync(stamp, { force: true });
    // As one line for the shell: on Windows npm is no program, but a script.
    const [code] = await once(spawn('npm ci', { cwd: fileOf('.'), stdio: 'inherit', shell: true }), 'exit');
    if (code === 0) return writeFileSync(stamp, wanted);
    console.error('The packages could not be installed.');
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

checkNode();
await installPackages();
if (process.argv.includes('--browser') && !process.exitCode) installChromium();
