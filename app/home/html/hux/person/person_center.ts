/*
 * Fills the page with four numbered rows, from 姓名1 to 姓名4.
 */
import { $, createRows, definePage, VekApiUI } from 'core';

definePage({
  ready() {
    VekApiUI.initLayout();
    const facts = [1, 2, 3, 4].map((number) => ({ name: `姓名${number}`, value: number }));
    $('#person-content').append(createRows(VekApiUI.getTemplateByID('tmpl'), facts));
  },
});
