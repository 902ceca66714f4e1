import { $, basePage, changePage, html, Lang, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { latest, number, text } from 'kit';
import { callCheckout, header, ofBill, read } from '../../_sale';
import { inTurn } from '../../_saving';
import type { chain } from '../../checkout/_chain';
import { coveredSoon } from '../../checkout/_entry';
import { bound } from '../../checkout/_member';
import type { sum } from '../../checkout/_sum';
import type { page } from './shop_account_cards';

// In this edition the member's points can pay a part of the tag price.

const base = basePage<typeof page & typeof chain & typeof sum>();
const [jsums, ssums] = ['jsums', 'ssums'].map((name) => Number(device.page.params[name]) || 0);
const term = () => Lang.get('JI_FEN') ?? '积分';
const box = () => $<HTMLInputElement>('#dzjf');
const show = (points: number) => void box().val(points || '');
const entered = () => Vek.getFloatValue(/-?(\d+\.?\d*|\.\d+)/.exec(String(box().val()))?.[0]);

/** The points that are saved on the bill; undefined after a save without an answer. */
let saved: number | undefined = 0;
/** The points that the box falls back to after a refused entry, and the id of the member who owns them. */
let previous = 0;
let owner: string | undefined;
/** The points that the member has; undefined while her record isn't known. */
let available: number | undefined;

/** What the goods cost. Only the server knows what is left of it after points. */
let cost: number | undefined;
const findRest = latest(async () => (saved === 0 ? { data: { ssums: cost } } : callCheckout('CheckOutCaclPayAmount', ofBill())));

async function showRest(): Promise<void> {
  const rest = await findRest();
  if (rest) base.showSum(rest.data?.ssums);
}

function showRow(): void {
  const isOffered = ssums > 0 && (available ?? 0) > 0;
  $('.vip-score-jssums').toggleClass('dn', !bound.id || !(isOffered || entered()));
}

/** Saves the points. Answers why that failed; undefined when all went well. */
const updateIntegralXprice = (points: number): Promise<string | undefined> =>
  inTurn(async () => {
    const fields = { ...ofBill(), vip_score_exchange_xsums: points };
    const { success, msg, unanswered } = await coveredSoon(callCheckout('CheckOutUpdateIntegralXprice', fields));
    if (success || unanswered) saved = success ? points : undefined;
    void showRest();
    if (success) return undefined;
    return unanswered === true
      ? `没有收到答复，不确定抵吊牌价使用的${term()}是否已保存`
      : `保存抵吊牌价使用${term()}失败：${msg}`;
  });

/** The save that is under way, or whose failure the clerk is still looking at. */
let saving: Promise<boolean> | undefined;

/**
 * True when the first try has saved the points. After a later one the answer is false, and the clerk has to tap again to go on.
 */
function doUpdateIntegralXprice(points: number): Promise<boolean> {
  const own = updateIntegralXprice(points).then(async (msg) => {
    if (msg && (await VekApiUI.confirmPop({ msg, sureText: '重试' }))) await doUpdateIntegralXprice(points);
    if (saving === own) saving = undefined;
    return !msg;
  });
  return (saving = own);
}

/** Removes the points from the bill when its member has changed: nobody may spend another member's points. */
function followMember(): void {
  if (ssums <= 0 || owner === undefined || (bound.id === owner && (bound.id || !entered()))) return;
  [owner, previous, available] = [bound.id, 0, undefined];
  show(0);
  void doUpdateIntegralXprice(0);
}

function findFault(points: number): string | undefined {
  if (points < 0) return `使用${term()}不能小于0`;
  if (available !== undefined && points > Math.max(0, available)) return `使用${term()}不能大于会员可用${term()}${available}`;
  return points > jsums ? `使用${term()}不能大于吊牌总金额` : undefined;
}

/** False when the entry is refused, which is shown. */
function isAcceptable(): boolean {
  const typed = box().val();
  const fault = findFault(entered());
  if (!fault) return true;
  void VekApiUI.showToast(fault).then(() => {
    // An entry that the clerk has corrected meanwhile stays.
    if (box().val() !== typed) return;
    show(previous);
    box().trigger('focus');
  });
  return false;
}

changePage<typeof base>({
  ready() {
    $('.coupons').before(html`
      <div class="form vip-score-jssums dn">
        <label class="form-row">
          <span class="form-label">使用${term()}</span>
          <input class="form-value" id="dzjf" inputmode="decimal" autocomplete="off" enterkeyhint="done" />
          <span class="form-hint"></span>
        </label>
      </div>
    `);
    box().prop('readOnly', ssums <= 0);
    if (ssums > 0) {
      box().attr('placeholder', `请输入使用${term()}`);
      $('.vip-score-jssums .form-hint').text(`使用${term()}不能大于吊牌总金额${Vek.getFloatValue(jsums)}`);
      VekApiUI.bindInput(box(), { onblur: () => void (isAcceptable() && doUpdateIntegralXprice(entered())) });
    }
    VekApi.on('setVipInfo', (member: ServerRecord) => {
      followMember();
      available = text(member, 'VIP_SCORE') ? number(member, 'VIP_SCORE') : undefined;
      showRow();
    });
    base.ready();
  },

  showBill() {
    if (owner === undefined) {
      saved = previous = number(header, 'vip_score_exchange_xsums');
      owner = Number(read('VIP_ID')) === 0 ? '' : read('VIP_ID');
      show(saved);
      // The cart's amount is without the points.
      if (saved) base.showSum();
    }
    base.showBill();
  },

  showSum(amount) {
    cost = amount;
    void showRest();
  },

  /** The sale goes on only with the points that the box shows. */
  async checkBillDxScore() {
    if (ssums <= 0) return true;
    followMember();
    if ((saving && !(await saving)) || !isAcceptable()) return false;
    return saved === entered() || doUpdateIntegralXprice(entered());
  },
});
