import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { form, text } from 'kit';
import { isAmong, isGoneFrom, keep } from '../../_entry';
import { vip_id } from '../../_member';

const { params } = device.page;
const p1043_id = Number(params.question_id) ? text(params, 'question_id') : 0;
const all = {
  service: 'com.kelo.app.service.spend.QueryQuesPageService',
  params: { vip_id, pageindex: 1, pagesize: 1000 },
};
const services = 'keloBrelService.service_collection';
const opened = { p1043_id, service_problem: text(params, 'problem'), service_solution: text(params, 'solution') };

/** A problem that a member had, and what the store did about it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!p1043_id) return;
    form.fillFrom(opened);
    $('.delete').removeClass('dn');
  },

  async doSave() {
    if (form.isMissing({ service_problem: '问题不能为空', service_solution: '解决方案不能为空' })) return;
    const [method, action] = p1043_id ? ['Update', '修改'] : ['Add', '新增'];
    const written = form.values();
    const isIt = (question: ServerRecord) =>
      ['service_problem', 'service_solution'].every((name) => text(question, name) === written[name]);
    const saving = {
      service: `${services}.${method}ServeProblemService`,
      params: { vip_id, p1043_id, ...written },
      ...(p1043_id ? { repeatable: true, known: { all, idName: 'p1043_id', entry: opened } } : { lookUp: isAmong(all, isIt) }),
    };
    await keep(saving, `${action}会员服务问题`, 'onAddQuestion', !p1043_id);
  },

  doDel: () =>
    keep(
      {
        service: 'com.kelo.app.service.spend.VipZsDelService',
        params: { p1043_id },
        lookUp: isGoneFrom(all, (question) => text(question, 'p1043_id') === String(p1043_id)),
      },
      '删除服务问题',
      'onAddQuestion',
    ),
});
