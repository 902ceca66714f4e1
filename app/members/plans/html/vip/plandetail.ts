import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { approval, approvePlan, openForApproval } from '../../_approval';
import { goodsOf, missingIn, returnPlan, showPlan } from '../../_returnPlan';

const needed = ['plansub_rate', 'plansub_top', 'main_buy', 'vip_problem', 'problem_response'];

let lines: ServerRecord[] = [];

/** Shows a return plan for reading. The store's manager can approve it here. */
export const page = definePage({
  ready: () => openForApproval({ kind: returnPlan, waiting: 'VipFdDspQueryService', show: page.show }),

  show(plan: ServerRecord) {
    showPlan('read', plan);
    lines = goodsOf(plan);
  },

  /**
   * A clerk can recommend goods only if their texts are filled in. The manager can't fill them in, so she is told what is
   * missing.
   */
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
