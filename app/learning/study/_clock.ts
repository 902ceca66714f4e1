import { $, VekApiUI } from 'core';

export interface Clock {
  /** For good: from now on there is no limit. */
  stop(): void;
  /**
   * Lets the answers be handed in first when the time runs out meanwhile. If the server hasn't taken them, which `handIn` says
   * by false, they may go out again: they were given in time.
   */
  wait(handIn: () => Promise<false | void>): Promise<void>;
}

const notTaken = { showHead: false, msg: '答题时间已到，但答案可能没有提交成功', cancelText: '放弃', sureText: '重新提交' };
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

  const secondsLeft = () => Math.round((end - Date.now()) / 1000);

  function stop(): void {
    clearInterval(timer);
    timer = undefined;
  }

  async function tick(): Promise<void> {
    const left = Math.max(0, secondsLeft());
    $('.time-left').text(`${two(Math.floor(left / 60))}:${two(left % 60)}`);
    $('.clock').toggleClass('short', left <= 30);
    if (secondsLeft() >= 0 || isWaiting) return;
    stop();
    await VekApiUI.alertPop({ showHead: false, msg: '答题时间结束，请重新答题' });
    device.windows.close();
  }

  async function deliver(handIn: () => Promise<false | void>): Promise<void> {
    const isTaken = (await handIn()) !== false;
    if (isTaken || !timer || secondsLeft() > 0) return;
    if (await VekApiUI.confirmPop(notTaken)) await deliver(handIn);
  }

  if (seconds > 0) {
    $('.clock').removeClass('dn');
    void tick();
    timer = setInterval(tick, 1000);
  }

  return {
    stop() {
      stop();
      $('.clock').addClass('dn');
    },
    wait(handIn) {
      isWaiting = true;
      return deliver(handIn).finally(() => (isWaiting = false));
    },
  };
}
