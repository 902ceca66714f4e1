import { $, definePage, VekApiUI } from 'core';
import { form, oneAtATime, text } from 'kit';
import { keep, showEntry } from '../../_entry';
import { vip_id } from '../../_member';

const { params } = device.page;
const question_id = text(params, 'question_id');
/** 0 for a new problem. */
const p1043_id = question_id === '0' ? 0 : question_id || 0;
const services = 'keloBrelService.service_collection';
const opened = { p1043_id, service_problem: text(params, 'problem'), service_solution: text(params, 'solution') };

let isCurrent: () => Promise<boolean>;

/** A problem that a member had, and what the store did about it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!p1043_id) return;
    isCurrent = showEntry({
      entry: opened,
      all: { service: 'com.kelo.app.service.spend.QueryQuesPageService', params: { vip_id, pageindex: 1, pagesize: 1000 } },
      idName: 'p1043_id',
      rows: (question) => question,
    });
    $('.delete').removeClass('dn');
  },

  doSave: oneAtATime(async () => {
    if (form.isMissing({ service_problem: '问题不能为空', service_solution: '解决方案不能为空' })) return;
    if (p1043_id && !(await isCurrent())) return;
    const [method, action] = p1043_id ? ['Update', '修改'] : ['Add', '新增'];
    const service = `${services}.${method}ServeProblemService`;
    const params = { vip_id, p1043_id, ...form.values() };
    await keep({ service, params, repeatable: Boolean(p1043_id) }, `${action}会员服务问题`, 'onAddQuestion', !p1043_id);
  }),

  doDel: () =>
    keep({ service: 'com.kelo.app.service.spend.VipZsDelService', params: { p1043_id } }, '删除服务问题', 'onAddQuestion'),
});
