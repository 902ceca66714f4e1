import { $, VekApiUI } from 'core';

export interface Clock {
  /** Stops the clock for good: there is no time limit any more. */
  stop(): void;
  /**
   * Runs `handIn`, and lets it finish even if the time runs out meanwhile. If the server hasn't taken the answers (`handIn`
   * answers false), the user can send them again, because they were given in time.
   */
  wait(handIn: () => Promise<false | void>): Promise<void>;
}

const notTaken = {
  showHead: false,
  msg: '答题时间已到，但答案可能没有提交成功',
  cancelText: '放弃',
  sureText: '重新提交',
  mustAnswer: true,
};
const two = (number: number) => String(number).padStart(2, '0');

/**
 * Starts a countdown of this number of whole minutes. When the time is over the user is told, and the window closes. Without
 * a number, or with 0, there is no time limit.
 */
export function startClock(minutes: unknown): Clock {
  const seconds = Math.trunc(Number(minutes)) * 60;
  // The end is compared with the phone's clock, because timers run too slowly in the background.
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
