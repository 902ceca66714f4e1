import { $ } from 'core';

/** Pictures side by side, one at a time. They move on by themselves up to the last, and follow finger and dots too. */
export function startCarousel(slides: HTMLElement[], interval: number): void {
  const track = $('#track').empty().append(slides)[0];
  const dots = $('#dots').empty().append(slides.map(() => document.createElement('i')));
  const current = () => Math.round(track.scrollLeft / track.clientWidth) || 0;
  const show = (index: number) => track.scrollTo({ left: index * track.clientWidth, behavior: 'smooth' });
  const mark = () => void dots.children().removeClass('active').eq(current()).addClass('active');

  dots.toggleClass('dn', slides.length < 2).on('click', 'i', ({ currentTarget }) => show($(currentTarget).index()));
  $(track).on('scroll', mark);
  mark();
  const timer = setInterval(() => {
    if (current() + 1 < slides.length) show(current() + 1);
    else clearInterval(timer);
  }, interval);
}
