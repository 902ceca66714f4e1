import { $, Dates, html } from 'core';
import { oneAtATime } from 'kit';

/** The server writes this in place of a time while the user hasn't left yet. */
const notLeftYet = '离店可以签到';

/** The time of a clock, as the server tells it; empty while the clock hasn't been made. */
const clockedAt = (time: string): string => (time === notLeftYet ? '' : time);

interface ClockButtons<Name extends string> {
  /** Shows both buttons. A button has the time of its clock; without a time it can be tapped. */
  show(times: string[]): void;
  /** Like `show`, but for a reply that may be older than a clock: a spent button stays spent. */
  report(times: string[]): void;
  /** Shows that a clock was made, at `time` or now. */
  spend(name: Name, time?: string): void;
  isSpent(name: Name): boolean;
  /** Takes the buttons away, because nothing is known of the clocks. */
  forget(): void;
}

/**
 * The buttons for the two clocks of a day, in the page's `<div class="clock-buttons">`. They are hidden at first. While one tap
 * is worked off, further taps do nothing.
 */
export function createClockButtons<Name extends string>(
  names: Name[],
  onSign: (name: Name) => Promise<unknown>,
): ClockButtons<Name> {
  const place = $('.clock-buttons');
  let times = names.map(() => '');
  const sign = oneAtATime(onSign);

  function show(given: string[]): void {
    times = given;
    const buttons = names.map((name, at) => {
      const [icon, words] = times[at] ? ['icon-success', times[at]] : ['icon-clock', '打卡'];
      return html`<button type="button" class="clock-button" tap state="${times[at] ? '1' : '0'}">
        <b>${name}</b><span class="${icon}">${words}</span>
      </button>`;
    });
    place.html(buttons);
  }

  const isSpent = (name: Name) => Boolean(times[names.indexOf(name)]);

  place.on('click', '.clock-button', ({ currentTarget }) => {
    const name = names[$(currentTarget).index()];
    if (!isSpent(name)) void sign(name);
  });

  return {
    show,
    isSpent,
    report: (given) => show(given.map((time, at) => clockedAt(time) || times[at])),
    spend: (name, time) => show(times.map((old, at) => (names[at] === name ? time || Dates.format(new Date(), 'HH:mm') : old))),
    forget() {
      times = names.map(() => '');
      place.empty();
    },
  };
}
