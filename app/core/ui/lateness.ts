import $ from 'jquery';
import { VekApi } from '../runtime/VekApi';

/** Milliseconds after which a person begins to wonder. */
const unnoticed = 800;
const signs = '.loading, [data-type="zy_toast_loading"]';
let timer = 0;

const isInSight = (sign: Element): boolean => {
  const { top, bottom } = sign.getBoundingClientRect();
  return sign.checkVisibility({ visibilityProperty: true }) && bottom > 0 && top < innerHeight;
};

/** Most places where something will stand say so themselves. */
function tell(): void {
  document.documentElement.classList.toggle('awaits', !$(signs).toArray().some(isInSight));
}

// While an answer is late and nothing else on the screen says so, a line runs along the page's upper edge.
VekApi.on('TaskBegun', () => {
  timer ||= window.setInterval(tell, unnoticed);
});
VekApi.on('AllTaskDoned', () => {
  clearInterval(timer);
  timer = 0;
  document.documentElement.classList.remove('awaits');
});
