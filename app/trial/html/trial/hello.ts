import { $, definePage, userInfo, VekApi, VekApiUI } from 'core';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#name').text(VekApi.getVal(userInfo, 'username', '1'));
  },
  greet() {
    void VekApiUI.showToast('hello');
  },
});
