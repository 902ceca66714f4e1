import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { approval, approvePlan, openForApproval } from '../../_approval';
import { goodsOf, missingIn, returnPlan, showPlan } from '../../_returnPlan';

const needed = ['plansub_rate', 'plansub_top', 'main_buy', 'vip_problem', 'problem_response'];

let lines: ServerRecord[] = [];

/** A return plan to be read, and to be approved by the store's manager. */
export const page = definePage({
  ready: () => openForApproval({ kind: returnPlan, waiting: 'VipFdDspQueryService', show: page.show }),

  show(plan: ServerRecord) {
    showPlan('read', plan);
    lines = goodsOf(plan);
  },

  /** Goods need words before a clerk can recommend them. The manager can't add them: she is told what to ask for. */
  checkCanCommit(commit: () => unknown): unknown {
    const at = lines.findIndex((line) => missingIn(line, needed).length);
    if (at < 0) return commit();
    $('.goods-line .fact b:empty').addClass('text-danger').text('未填写');
    $('.goods-line')[at]!.scrollIntoView({ block: 'center' });
    const missing = missingIn(lines[at]!, needed).join('、');
    return void VekApiUI.showToast(`信息填写不完整：${text(lines[at], 'style_name')}缺少${missing}`);
  },

  approve: approval((): unknown => page.checkCanCommit(() => approvePlan('plan', 'ReturnIsXamineUpdateService'))),
});
