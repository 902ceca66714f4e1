// Makes a fresh checkout ready: the packages, and a browser for the tests. Costs nothing when all is there.
import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';

const run = (command, args) => execFileSync(command, args, { stdio: ['ignore', 2, 2] });
const changed = (file) => (existsSync(file) ? statSync(file).mtimeMs : 0);

if (changed('node_modules/.package-lock.json') < changed('package-lock.json')) run('npm', ['ci', '--no-fund', '--no-audit']);

const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const found = process.env.CHROMIUM || names.some((name) => spawnSync('which', [name]).status === 0);
if (process.argv.includes('--browser') && !found) {
  if (process.getuid?.() === 0 && spawnSync('which', ['apt-get']).status === 0) {
    run('apt-get', ['update', '-qq']);
    run('apt-get', ['install', '-y', '-qq', 'chromium-headless-shell', 'fonts-noto-cjk']);
  } else {
    console.error('The tests drive a browser: install Chromium or Chrome, or name its file in CHROMIUM.');
    process.exit(1);
  }
}
