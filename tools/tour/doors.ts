import type { Guide } from './guide';

/** Something that a tap opens, as a menu or a to-do. */
export interface Door {
  name: string;
  /** The window that comes, where it is known beforehand. Several such doors are tried at once. */
  window?: string;
  knock: () => Promise<unknown>;
}

/** So many pages load side by side. */
const atOnce = 8;

/** No two of a part may open one window: the second page would take the first one's place. */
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

/** Knocks at every door, and answers what is wrong behind them. What they open above the window `home` closes again. */
export async function knockAt({ top, rest, takeFaults }: Guide, home: string, doors: Door[]): Promise<string[]> {
  const faults: string[] = [];
  const windows = () => top.evaluate(() => window.phone!.windows.names());

  /** A window whose page is missing shows this one. */
  const signs = () => top.frames().filter((frame) => frame.url().endsWith('/error/error.html')).length;
  const signsBefore = signs();

  async function behind(part: Door[]): Promise<void> {
    const found = [...(await takeFaults()), ...(signs() > signsBefore ? ['the page is missing'] : [])];
    const names = part.map(({ name }) => name).join(', ');
    faults.push(...found.map((fault) => `${part.length > 1 ? 'one of ' : ''}${names}: ${fault}`));
    await top.evaluate((name) => window.phone!.windows.closeAbove(name), home);
    await rest();
  }

  /** Whether anything came: it need not be a window. What the phone itself shows, such as the scanner, goes again. */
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
