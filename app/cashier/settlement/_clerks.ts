/*
 * Shows who shares a sale and by what percentage, and lets the clerk change it on bills that are
 * not returns. Changes to one share and deletions first read the rows afresh, then send the
 * complete list of shares in a single save, which on success draws the list again from the
 * server's answer. The drawn number of clerks is also kept as an attribute on the section, and
 * deleting reads it from there.
 */
import { $, definePage, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { draw, latest, number, request, rowsOf, text } from 'kit';
import { mode } from '../_mode';
import { change, depot_id, isReturn, ofBill, read } from '../_sale';
import { changeShare, evenShares, partnerOf } from '../cart/_shares';

/**
 * `percent` is for showing and reckoning; `record` keeps the raw row, so that an untouched field
 * can be sent back as it came.
 */
type Clerk = { id: string; name: string; percent: number; record: ServerRecord };
type Share = { clerk_id: unknown; sale_percent: unknown };

/** The server keeps a share to this many decimals, however few an edition lets the clerk type. */
const keptDecimals = 4;
const unread = '获取当前单据收银营业员列表失败';
const notOnBill = '在单据营业员列表里没有找到要删除的营业员';

const askServer = () => request('B546', { ...ofBill(), bill_type: read('BILL_TYPE') });
/**
 * Only the drawing goes through `latest`. `getBillClerkList` calls `askServer` itself, because
 * each change needs an answer of its own.
 */
const askLatest = latest(askServer);

const clerksOf = ({ data }: RequestResult): Clerk[] =>
  rowsOf(data).map((record) => ({
    id: text(record, 'CLERK_ID'),
    name: text(record, 'CLERK_NAME'),
    percent: number(record, 'SALE_PERCENT', keptDecimals),
    record,
  }));

/** A field with the type that the server gave it. */
const asLoaded = ({ record }: Clerk, field: string): unknown => record[field] ?? text(record, field);

/** The clerks who share the sale. Every change starts from the rows that the server has at that moment. */
export const clerks = definePage({
  shareDecimals: (): number => keptDecimals,
  /** A share of the even split, as the server is sent it. */
  writeShare: (percent: number): number | string => percent,

  /** Undefined after a failure, which is shown. */
  async getBillClerkList(): Promise<Clerk[] | undefined> {
    VekApiUI.loader.show();
    const result = await askServer();
    return result.success ? clerksOf(result) : void VekApiUI.showToast(result.msg || unread, 2000);
  },

  async getClerkPerent() {
    const result = await askLatest();
    if (!result) return;
    const section = $('.clerks').attr('editclerk', Number(!isReturn()));
    // After a failed read the row in the list can be tapped to try again, and `clerk-length` keeps
    // its earlier value.
    if (!result.success)
      return void draw('.clerks .list', 'unread', { reason: result.msg || unread }, () => ({ tap: 'getClerkPerent' }));
    const found = clerksOf(result);
    draw('.clerks .list', 'clerk', found);
    section.attr('clerk-length', found.length);
  },

  async chooseClerklist() {
    const present = !isReturn() && (await clerks.getBillClerkList());
    if (!present) return;
    VekApiUI.openWindow('base', 'choose-clerks', {
      title: '选择营业员',
      content: `${mode.folder}/choose_clerks`,
      department_id: depot_id,
      clerks: present.map(({ id }) => id).join(),
    });
  },

  // Replaces all shares by an even split; ids and shares are matched by position. Both settings
  // are called through `clerks`, so that a store's replacements take effect: with hundredths, 33.3
  // is sent as the text "33.30".
  async setClerkPerent(ids: unknown[]) {
    if (!ids.length) return;
    const shares = evenShares(ids.length, clerks.shareDecimals());
    await clerks.saveShares(ids.map((clerk_id, at) => ({ clerk_id, sale_percent: clerks.writeShare(shares[at]) })));
  },

  async onUpdateClerk({ id, name, percent }: Clerk) {
    if (isReturn()) return;
    const answer = await VekApiUI.showInputDialog({
      textTitle: `请输入${name}的提成比例`,
      textDefault: percent,
      inputType: 'number',
      decimal: clerks.shareDecimals(),
      decimal_type: '1',
      min: 0,
      max: 100,
    });
    // The entry travels as text, so the server is sent exactly what was typed, while the reckoning
    // uses its number.
    if (answer?.index === 1) await clerks.setShare(id, String(answer.value));
  },

  async setShare(id: string, entered: string) {
    const present = await clerks.getBillClerkList();
    if (!present) return;
    const at = present.findIndex((clerk) => clerk.id === id);
    if (at < 0) return clerks.refuseAbsent();
    const partner = partnerOf(present, at);
    const percents = present.map(({ percent }) => percent);
    // One other clerk, the partner, bears the difference. With shares of 50, 30 and 20, raising
    // the first to 90 would take 40 from a partner who has 30 at most, so it is refused and
    // nothing is saved. Four decimals are used even where the dialog takes two, since loaded
    // shares may be finer.
    const shares = changeShare(percents, at, Number(entered), keptDecimals);
    if (!shares) return void VekApiUI.showToast(`差额由${present[partner].name}承担，其提成比例不能小于0`);
    await clerks.saveShares(
      present.map((clerk, position) => ({
        clerk_id: asLoaded(clerk, 'CLERK_ID'),
        sale_percent: position === partner ? shares[partner] : position === at ? entered : asLoaded(clerk, 'SALE_PERCENT'),
      })),
    );
  },

  async onDeleteClerk({ id }: Clerk) {
    if (isReturn()) return;
    const keepOne = () => void VekApiUI.showToast('请至少选择一位营业员');
    // The drawn count spares a request in the plain case. It may be out of date, so the fresh rows
    // are checked again below.
    if ($('.clerks').attr('clerk-length') === '1') return keepOne();
    const present = await clerks.getBillClerkList();
    if (!present) return;
    const others = present.filter((clerk) => clerk.id !== id);
    if (others.length === present.length) return clerks.refuseAbsent();
    if (!others.length) return keepOne();
    // Those who remain share evenly again: after 50, 30 and 20, deleting the last does not keep
    // the 50 and 30.
    await clerks.setClerkPerent(others.map((clerk) => asLoaded(clerk, 'CLERK_ID')));
  },

  /** Somebody has taken this clerk off the bill on another device: says so, and reads the clerks anew. */
  async refuseAbsent() {
    void VekApiUI.showToast(notOnBill);
    await clerks.getClerkPerent();
  },

  // Expects the whole list, not just the changed rows. After a failure the drawn list stays as it
  // was.
  async saveShares(shares: Share[]) {
    VekApiUI.loader.show();
    const fields = { ...ofBill(), bill_type: read('BILL_TYPE'), bill_makeup: 0, clerk_list: JSON.stringify(shares) };
    if ((await change('CheckOutSaveChooseClerk', fields, '保存营业员失败')).success) await clerks.getClerkPerent();
  },
});
