import { $, VekApiUI } from 'core';

export interface Clock {
  stop(): void;
  /** Lets this end first when the time runs out meanwhile. */
  wait(act: () => Promise<unknown>): Promise<void>;
}

const two = (number: number) => String(number).padStart(2, '0');

/**
 * Counts down these whole minutes where the page shows them, then says that the time is over and closes the window.
 * 0, or what is no number, is no limit.
 */
export function startClock(minutes: unknown): Clock {
  const seconds = Math.trunc(Number(minutes)) * 60;
  // Read from the phone's time: a page in the background counts too slowly.
  const end = Date.now() + seconds * 1000;
  let isWaiting = false;
  let timer: ReturnType<typeof setInterval> | undefined;

  const stop = () => clearInterval(timer);

  async function tick(): Promise<void> {
    const left = Math.round((end - Date.now()) / 1000);
    $('.time-left').text(`${two(Math.floor(Math.max(0, left) / 60))}:${two(Math.max(0, left) % 60)}`);
    $('.clock').toggleClass('short', left <= 30);
    if (left >= 0 || isWaiting) return;
    stop();
    await VekApiUI.alertPop({ showHead: false, msg: '答题时间结束，请重新答题' });
    device.windows.close();
  }

  if (seconds > 0) {
    $('.clock').removeClass('dn');
    void tick();
    timer = setInterval(tick, 1000);
  }

  return {
    stop,
    async wait(act) {
      isWaiting = true;
      await act().finally(() => (isWaiting = false));
    },
  };
}
