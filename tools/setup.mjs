// Prepares a fresh checkout: installs the packages, and a browser for the tests. If everything is there, this takes no time.
import { execSync } from 'node:child_process';
import { existsSync, lstatSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';

function fail(reason) {
  console.error(reason);
  process.exit(1);
}

/** Runs a command in a shell, because the name of npm's program differs between systems. */
const run = (command) => execSync(command, { stdio: ['ignore', 2, 2] });

const packagesIn = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {});

/** Whether all packages are installed in the right version. Packages for other systems may be missing. */
function hasPackages() {
  const installed = packagesIn('node_modules/.package-lock.json');
  return Object.entries(packagesIn('package-lock.json')).every(([path, { optional, version, integrity }]) => {
    const found = installed[path];
    return !path || (found ? found.version === version && found.integrity === integrity : optional);
  });
}

if (!hasPackages()) {
  // npm would empty the folder to which the link leads, and others may be using it.
  if (lstatSync('node_modules', { throwIfNoEntry: false })?.isSymbolicLink())
    fail('node_modules is a link to packages that this project can not use: remove it, or run "npm ci" where it leads.');
  run('npm ci --no-fund --no-audit');
}

const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const folders = (process.env.PATH ?? '').split(delimiter);
const isThere = (name) => folders.some((folder) => existsSync(join(folder, name)));
// On other systems the test runner finds an installed Chrome by itself.
if (process.argv.includes('--browser') && process.platform === 'linux') {
  const canInstall = process.getuid() === 0 && isThere('apt-get');
  if (!process.env.CHROMIUM && !names.some(isThere)) {
    if (!canInstall) fail('The tests drive a browser: install Chromium or Chrome, or name its file in CHROMIUM.');
    run('apt-get update -qq');
    run('apt-get install -y -qq chromium-headless-shell fonts-noto-cjk');
  }
  // For the test in the web view of iPhones, which is skipped on a machine that can't have it.
  if (canInstall && !isThere('WebKitWebDriver'))
    run('(apt-get update -qq && apt-get install -y -qq webkit2gtk-driver xvfb) || true');
}
