// The result of a quiz, over the whole window. The page's style sheet imports `_result.css`.
import { $, definePage, html, VekApiUI } from 'core';
import { number, PopUp } from 'kit';
import markup from './_result.html';

const { params } = device.page;

/** Shows the page's parameters as figures. `names` holds their labels. */
export function showFigures(names: Record<string, string>, unit: Record<string, string> = {}): void {
  $(document.body).append(markup);
  const hasPassed = params.eventName === 'task_pass';
  $('.quiz-result').toggleClass('pass', hasPassed);
  $('.result-title').text(hasPassed ? '恭喜，测试通过' : '很遗憾，未通过');
  $('.figures').html(
    html`${Object.entries(names).map(
      ([name, label]) =>
        html`<div><div class="figure-name">${label}</div><div class="figure ${name}">${number(params, name)}${unit[name] && html`<span class="unit">${unit[name]}</span>`}</div></div>`,
    )}`,
  );
  $('.result-remind')
    .text(params.remind ?? '')
    .toggleClass('dn', !params.remind);
  if (hasPassed) {
    $('.again').addClass('dn');
    $('[tap="onKnowClick"]').text('我知道了');
  }
  const know = () => PopUp.answer({});
  definePage({
    onKnowClick: know,
    /** Leads back to the material: closes the quiz and this page. */
    onAgainClick() {
      VekApiUI.sendEvent('onRefreshTaskInfoDetails', {});
      device.windows.close();
    },
  });
  PopUp.open(know);
}
