// The first script of every page of the app. The phone is the page around the app's page, and gives it its own `device`
// at once.
import type { Device } from './contract';

function connect(): Device | undefined {
  try {
    return parent.phone?.connect(window);
  } catch {
    return undefined; // A page of another site shows this one, so there is no phone.
  }
}

const found = connect();
if (found) {
  window.device = found;
  document.addEventListener('DOMContentLoaded', () => {
    const { apiready } = window as { apiready?: unknown };
    if (typeof apiready === 'function') apiready();
  });
}
