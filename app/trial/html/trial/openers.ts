import { definePage, VekApiUI } from 'core';
import { doGetVipOpBtns } from '../../../members/shared/actionButtons';
import { doVipOpClick, onCommonVipOpClick } from '../../../members/shared/actions';

const offered = { doGetVipOpBtns, doVipOpClick, onCommonVipOpClick };

declare global {
  var memberActions: typeof offered;
}
globalThis.memberActions = offered;

/** A page of the app from which tests open the shared pop-ups and run the member operations. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },
});
