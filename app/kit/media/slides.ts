import { $ } from 'core';

const timers = new WeakMap<Element, number>();

/**
 * Shows pictures side by side, one at a time, in place of the former ones. The box holds a `slides-track` and
 * `slides-dots`. The user turns the pictures by swiping or by the dots. With an interval they also move on by
 * themselves, up to the last one or without end.
 */
export function startCarousel(box: string, slides: HTMLElement[], interval = 0, isEndless = false): void {
  const track = $(box).find('.slides-track').empty().append(slides)[0];
  const dots = $(box)
    .find('.slides-dots')
    .empty()
    .append(slides.map(() => document.createElement('i')));
  const current = () => Math.round(track.scrollLeft / track.clientWidth) || 0;
  const show = (index: number) => track.scrollTo({ left: index * track.clientWidth, behavior: 'smooth' });
  const mark = () => void dots.children().removeClass('active').eq(current()).addClass('active');

  dots
    .toggleClass('dn', slides.length < 2)
    .children()
    .on('click', ({ currentTarget }) => show($(currentTarget).index()));
  track.onscroll = mark;
  track.scrollLeft = 0;
  mark();
  clearInterval(timers.get(track));
  if (!interval) return;
  timers.set(
    track,
    window.setInterval(() => {
      if (current() + 1 < slides.length) show(current() + 1);
      else if (isEndless) show(0);
      else clearInterval(timers.get(track));
    }, interval),
  );
}
