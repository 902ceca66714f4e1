/*
 * Runs a footer with one main button, whose tap calls a function of the content page. The bar
 * appears on FooterInit unless hideCommitBtn is on.
 */
import { Brel, definePage } from 'core';
import { isOn } from '../../_params';
import { callContent } from './_content';
import { hideBar, showBar } from './_bar';

const { params } = device.page;

export const footer = definePage({
  showFootCommitBtn: (text?: string) => showBar(text, params.footerBtnText),
  hideFootCommitBtn: hideBar,
  onFootCommit: () => callContent(params.footerEventName || 'onFootCommitBtn'),
});

Brel.on('FooterInit', () => {
  if (!isOn(params.hideCommitBtn)) footer.showFootCommitBtn();
});
