/*
 * Lets a clerk fill in and save a care record for one member. A way is chosen by chip or by menu;
 * both write wh_type into the form, and markWay makes the chips agree with it. Confirming checks
 * the way first, then the text, and only then saves. Title, question, text field and completeness
 * check are called through page, so an edition can replace them.
 */
import { $, Brel, definePage, VekApi, VekApiUI } from 'core';
import { draw, form, save } from 'kit';
import { tellOfCare, writeCare } from '../../../../../shared/care';
import { ways } from '../../../../_ways';

const { vip_id, vip_info } = device.page.params;

/** A clerk writes down how he looked after a member. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.bindInput('textarea');
    $('.clerk').text(VekApi.getLoginUser().USERNAME ?? '');
    form.rowOf('wh_type').find('.form-label').text(page.title());
    draw('.ways', 'way', ways);
    // If the clerk comes from the list of a task, the record belongs to that task.
    const ref_id = String(VekApi.getVal(vip_info, 'ref_id', '1') ?? '');
    // With a ref_id of '7201' the task row is hidden and the record keeps that task. With an empty
    // one the row stays for chooseVipTask.
    form.fill('ref_id', ref_id);
    $('.task').toggleClass('dn', ref_id !== '');
  },

  title: (): string => '关怀方式',
  question: (): string => '确定提交关怀记录吗？',
  /** The field that takes the text. */
  textField: (): string => 'wh_remark',
  isComplete: (_text: string): boolean => true,

  chooseWay({ code, name }: (typeof ways)[number]) {
    form.fill('wh_type', code, name);
    page.markWay();
  },
  markWay() {
    // Compares with the form instead of the tapped chip, so a choice from the menu is marked as
    // well.
    for (const chip of $('.ways .vek-op')) chip.classList.toggle('checked', chip.getAttribute('val') === form.value('wh_type'));
  },

  fit: () => void $('.content').autoHeight(),

  async chooseConcernType() {
    if (await form.choose('wh_type', page.title(), ways, ['code', 'name'])) page.markWay();
  },

  async chooseVipTask() {
    await form.choose('ref_id', '关联任务', await Brel.task.getVipTaskList({ vip_id }), ['task_id', 'title']);
  },

  async onFooterConfirmBtn() {
    const written = String($('.content').val());
    // Opens the menu and ends here, so the clerk must confirm again after choosing.
    if (!form.value('wh_type')) return void page.chooseConcernType();
    if (!page.isComplete(written)) return;
    // Later entries win: form values replace those of vip_info, and the written text replaces both
    // under the name that textField gives.
    const record = { ...vip_info, ...form.values(), [page.textField()]: written, wh_status: '1' };
    await save({
      service: writeCare,
      params: record,
      confirm: page.question(),
      failed: '记录没有保存，请重试',
      close() {
        tellOfCare(vip_id, form.value('ref_id'));
        return true;
      },
    });
  },

  onFooterCancelBtn: () => device.windows.close(),
});
