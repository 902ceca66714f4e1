// The first script of every app page. The phone is the page around it: it answers at once with the page's own device.
import type { Device } from './contract';

function connect(): Device | undefined {
  try {
    return parent.phone?.connect(window);
  } catch {
    return undefined; // Another site's page shows this one: that is no phone.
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
