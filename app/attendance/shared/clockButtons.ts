import { $, Dates, html } from 'core';

/** What the server writes in place of a time while somebody has not left yet. */
const notLeftYet = '离店可以签到';

/** The time that the server tells of a clock; empty while it hasn't been made. */
const clockedAt = (time: string): string => (time === notLeftYet ? '' : time);

interface ClockButtons<Name extends string> {
  /** Shows both, each with the time of its clock, or open where it has none. */
  show(times: string[]): void;
  /** The same for a reply that may be older than a clock: a spent button stays spent. */
  report(times: string[]): void;
  /** A clock was made, now unless told otherwise. */
  spend(name: Name, time?: string): void;
  isSpent(name: Name): boolean;
  /** Nothing is known of them now. */
  forget(): void;
}

/** The two clocks of a day in the page's `<div class="clock-buttons">`, hidden at first. One tap is worked off at a time. */
export function createClockButtons<Name extends string>(
  names: Name[],
  onSign: (name: Name) => Promise<unknown>,
): ClockButtons<Name> {
  const place = $('.clock-buttons');
  let times = names.map(() => '');
  let isBusy = false;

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
    if (isBusy || isSpent(name)) return;
    isBusy = true;
    void onSign(name).finally(() => (isBusy = false));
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
