import type { Guide } from './guide';

/** Something that a tap opens, as a menu or a to-do. */
export interface Door {
  name: string;
  /** The name of the window that opens, if it is known in advance. Several such doors are tried at the same time. */
  window?: string;
  knock: () => Promise<unknown>;
}

/** The number of pages that load at the same time. */
const atOnce = 8;

/**
 * Divides the doors into parts that are tried together. Two doors of a part must not open the same window, because the
 * second page would replace the first.
 */
function partsOf(doors: Door[]): Door[][] {
  const parts: Door[][] = [];
  for (const door of doors) {
    const part = parts.find(
      (one) => one.length < atOnce && one.every(({ window }) => window && door.window && window !== door.window),
    );
    if (part) part.push(door);
    else parts.push([door]);
  }
  return parts;
}

/**
 * Tries all doors and returns the faults of the pages behind them. Windows that open above the window `home` are closed
 * again.
 */
export async function knockAt({ top, rest, takeFaults }: Guide, home: string, doors: Door[]): Promise<string[]> {
  const faults: string[] = [];
  const windows = () => top.evaluate(() => window.phone!.windows.names());

  /** The app shows this page in place of a missing one. */
  const signs = () => top.frames().filter((frame) => frame.url().endsWith('/error/error.html')).length;
  const signsBefore = signs();

  async function behind(part: Door[]): Promise<void> {
    const found = [...(await takeFaults()), ...(signs() > signsBefore ? ['the page is missing'] : [])];
    const names = part.map(({ name }) => name).join(', ');
    faults.push(...found.map((fault) => `${part.length > 1 ? 'one of ' : ''}${names}: ${fault}`));
    await top.evaluate((name) => window.phone!.windows.closeAbove(name), home);
    await rest();
  }

  /**
   * Tries a door and returns whether anything has opened, which need not be a window. If the phone itself shows
   * something, as the scanner, it is closed again.
   */
  async function opensSomething(door: Door): Promise<boolean> {
    const frames = top.frames();
    await door.knock();
    await rest();
    const hasLayer = (await top.locator('#layers > *').count()) > 0;
    if (hasLayer) await top.evaluate(() => window.phone!.back());
    return hasLayer || top.frames().some((frame) => !frames.includes(frame));
  }

  for (const part of partsOf(doors)) {
    let silent = part;
    if (part.length > 1) {
      await Promise.all(part.map(({ knock }) => knock()));
      await rest();
      const opened = await windows();
      silent = part.filter(({ window }) => !opened.includes(window!));
      await behind(part);
    }
    for (const door of silent) {
      if (!(await opensSomething(door))) faults.push(`${door.name}: opens nothing`);
      await behind([door]);
    }
  }
  return faults;
}
