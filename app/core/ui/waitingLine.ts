import $ from 'jquery';
import { VekApi } from '../runtime/VekApi';

/** After this time a user begins to wonder whether anything happens. */
const patienceMilliseconds = 800;
const signs = '.loading, [data-type="zy_toast_loading"]';
let timer = 0;

const isInSight = (sign: Element): boolean => {
  const { top, bottom } = sign.getBoundingClientRect();
  return $(sign).is(':visible') && $(sign).css('visibility') === 'visible' && bottom > 0 && top < innerHeight;
};

/** Shows the line unless something in sight tells that it is loading, as most parts of a page do. */
function tell(): void {
  document.documentElement.classList.toggle('awaits', !$(signs).toArray().some(isInSight));
}

// Shows a line along the page's upper edge while an answer is late and nothing else on the screen tells that the page
// is loading.
VekApi.on('TaskBegun', () => {
  timer ||= window.setInterval(tell, patienceMilliseconds);
});
VekApi.on('AllTaskDoned', () => {
  clearInterval(timer);
  timer = 0;
  document.documentElement.classList.remove('awaits');
});
