/*
 * Runs a footer with two buttons, each calling a function of the content page that a parameter can
 * rename.
 */
import { $, Brel, definePage } from 'core';
import { hideBar, showBar } from './_bar';
import { callContent } from './_content';

const { params } = device.page;

export const footer = definePage({
  // The first text that isn't empty wins: the argument, then footerBtnText, then
  // footerSureBtnText.
  showFootCommitBtn: (text?: string) => showBar(text, params.footerBtnText, params.footerSureBtnText),
  hideFootCommitBtn: hideBar,
  onFootConfirm: () => callContent(params.footerConfirmEventName || 'onFooterConfirmBtn'),
  onFootCancel: () => callContent(params.footerCancelEventName || 'onFooterCancelBtn'),
});

Brel.on('FooterInit', () => {
  showBar(params.footerSureBtnText);
  $('.foot-bar .btn')
    .first()
    .text(params.footerCancelBtnText || '取消');
});
