import type { FrameReport, Stop } from '../contract';

type Listener = (report: FrameReport) => void;

/** The listeners for the loading of a window's frames. A page can listen for a frame before it opens. */
export class Loads {
  private readonly listeners = new Set<{ frame: string; listener: Listener }>();

  on(frame: string, listener: Listener): Stop {
    const entry = { frame, listener };
    this.listeners.add(entry);
    return () => void this.listeners.delete(entry);
  }

  tell(frame: string, report: FrameReport): void {
    for (const entry of Array.from(this.listeners)) if (entry.frame === frame) entry.listener(report);
  }
}
