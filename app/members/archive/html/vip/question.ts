import { $, definePage, VekApiUI } from 'core';
import { form, text } from 'kit';
import { keep } from '../../_entry';
import { vip_id } from '../../_member';

const { params } = device.page;
const p1043_id = Number(params.question_id) ? text(params, 'question_id') : 0;
const services = 'keloBrelService.service_collection';

/** A problem that a member had, and what the store did about it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!p1043_id) return;
    form.fillFrom({ service_problem: text(params, 'problem'), service_solution: text(params, 'solution') });
    $('.delete').removeClass('dn');
  },

  async doSave() {
    if (form.isMissing({ service_problem: '问题不能为空', service_solution: '解决方案不能为空' })) return;
    const [method, action] = p1043_id ? ['Update', '修改'] : ['Add', '新增'];
    const saving = {
      service: `${services}.${method}ServeProblemService`,
      params: { vip_id, p1043_id, ...form.values() },
    };
    await keep(saving, `${action}会员服务问题`, 'onAddQuestion', !p1043_id);
  },

  doDel: () =>
    keep({ service: 'com.kelo.app.service.spend.VipZsDelService', params: { p1043_id } }, '删除服务问题', 'onAddQuestion'),
});
