/*
 * Shows one bill in up to three parts, each with its own request for the same bill id: the main
 * record, the commission blocks and the goods. The parameter `type` decides between a sold card
 * and goods, and with that the services, the labels and whether there are goods at all. Each
 * request has its own error text.
 */
import { $, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { list, record, rowsOf, text, worded } from 'kit';
import { amountOf } from '../../../_amounts';
import { blocksOf } from '../../_shares';

const { p0670_id, role_code, type } = device.page.params;
const services = 'MiraBrelService.commission';
/**
 * The conversion makes the number 1 and the text '1' count alike.
 */
const isCard = String(type) === '1';

const commissions = ['FC_COMMISSION', 'FCP_COMMISSION', 'SMB_COMMISSION', 'FLOW_COMMISSION'];

/** Everybody's earnings from one sale, of goods or of a stored-value card. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: worded(`${services}.${isCard ? 'QueryCardRetailMainService' : 'QueryRetailMainService'}`, '获取零售主单信息失败'),
      query: { p0670_id, role_code },
      fields: page.describe,
    });
    list({
      at: '.shares',
      row: 'share',
      service: worded(
        `${services}.${isCard ? 'QueryCardRetailCommService' : 'QueryRetailCommissionService'}`,
        '获取零售单佣金比例信息失败',
      ),
      query: { p0670_id },
      // The server sends single shares. They are grouped first, so a row here is a block and not a
      // share.
      rows: ({ data }) => blocksOf(rowsOf(data), isCard),
      // A block that received no share has an empty amount and shows 无.
      fields: ({ amount, lines }) => ({
        amount: amount || '无',
        lines: html`${lines.map(
          ({ formula, owner }: ServerRecord) => html`<div class="fact"><span>${formula}</span><b>${owner}</b></div>`,
        )}`,
      }),
    });
    // For a card the goods part is removed with its title and never requested.
    if (isCard) $('.goods-title, .goods').remove();
    else page.showGoods();
  },

  describe(bill: ServerRecord) {
    const [name, card] = [text(bill, 'VIP_NAME'), text(bill, 'CARD_ID')];
    // Name and card number must both be there, or the buyer is shown as 无.
    const isMember = Boolean(name && card);
    // Counts only for a sale, because a bill with return type 1 is labelled 退货 whether it was a
    // card or goods.
    const sold = isCard ? '售卡' : '零售';
    return {
      kind: text(bill, 'RETURN_TYPE') === '1' ? '退货' : sold,
      codeName: isCard ? '卡号' : '单号',
      BILL_FSUMS: amountOf(bill, 'BILL_FSUMS'),
      CARD_ID_NAME: isMember ? `${name}(${card})` : '无',
      ICCARD_NAME: isMember || isCard ? text(bill, 'ICCARD_NAME') : '',
    };
  },

  showGoods: () =>
    list({
      at: '.goods',
      row: 'goods',
      service: worded(`${services}.QueryRetailSubService`, '获取零售货品明细信息失败'),
      query: { p0670_id },
      // Replaces the commission fields with their display form. The other fields of the line are
      // not touched here.
      fields: (line) => Object.fromEntries(commissions.map((name) => [name, amountOf(line, name)])),
    }),
});
