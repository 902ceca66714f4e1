/*
 * Packs the goods of one approved return on a shipping bill that already exists when the window
 * opens. Scanned or typed codes go through `codeBox` to `addPiece`, and quantities and remarks are
 * edited in the list and saved line by line. The header form, the list and the code box are shared
 * by the handlers and set up in `ready`, which stops early if the bill has no key. The bill ends
 * by being submitted or deleted, and the page of returns is told of either.
 */
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { type List, list, money, number, onPull, readFirst, request, text, today } from 'kit';
import { type Code, type CodeBox, codeBox, skuOf } from '../../../../shared/codeBox';
import { bindTexts, whenLeft } from '../../../../shared/fields';
import { endBill } from '../../../../shared/endBill';
import { categories, entriesOf, type Head, headForm } from '../../../../shared/head';
import { withoutCode } from '../../../../shared/matrix';
import { lineNow } from '../../../../shared/lineNow';
import { bindQuantities, savedText } from '../../../../shared/quantities';
import { changeLines, finish, read, send, sendPiece, whenSaved } from '../../../../shared/changes';
import { billStore, noKey } from '../../../_user';

/**
 * These two keys go with every request about the bill, and they stay fixed for as long as the
 * window is open.
 */
const bill = { p0670_id: text(device.page.params, 'p0670_id'), depot_id: billStore() };
const sellTypes = entriesOf('BANT', 'DICT_NAME', { depot_id: bill.depot_id });

let head: Head;
let lines: List<ServerRecord>;
let code: CodeBox;

const tellLists = () => VekApiUI.sendEvent('ReloadReturnOrders', {});
/**
 * A line is known by its SKU and sell code together; the same SKU under other terms is another
 * line, so sending the SKU alone would be ambiguous.
 */
const keysOf = (line: ServerRecord) => ({ clothing_id: text(line, 'CLOTHING_ID'), sell_code: text(line, 'SELL_CODE') });

/**
 * Three pieces with a price of 20 and a tag price of 30 give sums of 60 and 90. Used when a line
 * is drawn and again after its quantity is saved, so both show the same figures.
 */
const sumsOf = (line: ServerRecord, nums: number) => ({
  sum: money(Vek.getFloatValue(nums * number(line, 'BILLSUB_SPRICE'))),
  tagSum: money(Vek.getFloatValue(nums * number(line, 'BILLSUB_XPRICE'))),
});

/** Adds one piece. The server takes the SKU's id as `code` too. */
async function addPiece(found: Code): Promise<boolean> {
  // A code that leads to no SKU ends here with false, and no request is made.
  const clothing_id = skuOf(found);
  if (!clothing_id) return false;
  const params = { ...bill, clothing_id, code: clothing_id, nums: 1, add: '1' };
  if (!(await sendPiece({ service: 'B633', params, failed: '保存单据明细数据失败' }))) return false;
  tellLists();
  whenLeft('.list', lines.refresh);
  return true;
}

/** The goods of an approved return are packed: each piece is scanned, or the approved quantities are taken over. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    $('form').addClass('dn');
    // The form is already hidden at this point. The window closes once the message is gone, and
    // nothing below is set up.
    if (!bill.p0670_id) return void VekApiUI.showToast(noKey).then(() => device.windows.close());
    // The server made the bill before this window opened, so the form never has to create one.
    head = headForm({
      exists: () => true,
      read: () => ['B625', bill],
      save: ({ bill_selltype, bill_style_sort, bill_remark }) => [
        'B84D',
        { ...bill, bill_selltype, bill_style_sort, bill_remark },
      ],
      failed: '保存发货单信息失败',
    });
    lines = list({
      service: (asked) => read('B628', asked),
      pageSize: 10,
      // This service takes a range of rows instead of a page number and size.
      query: ({ start, end }) => ({ ...bill, start, end }),
      empty: '暂无数据，点击重新获取',
      fields: (line) => ({
        picture: text(line, 'CLOTHING_IMG', 'STYCOLVER_IMG'),
        color: withoutCode(text(line, 'COLOR_NAME'), text(line, 'COLOR_ID')),
        sellName: withoutCode(text(line, 'SELL_NAME'), text(line, 'SELL_CODE')),
        price: money(number(line, 'BILLSUB_SPRICE')),
        tagPrice: money(number(line, 'BILLSUB_XPRICE')),
        ...sumsOf(line, number(line, 'BILLSUB_NUMS')),
      }),
      // The block for an empty list gets the name of this page's `refresh`, so a tap on it reads
      // header and lines again, as its text promises.
      loaded: ({ list: place }) => void $(place).children('.nodata').attr('tap', 'refresh'),
    });
    code = codeBox(addPiece);
    bindQuantities('.list', {
      async current(line) {
        const ask = (range: object) => request('B628', { ...bill, ...range });
        // Asks the server for the line's present quantity, since the one on the screen may be out
        // of date. If the line is no longer found in its place, the page is refreshed. An empty
        // result is passed on instead of being turned into a number.
        const now = await lineNow(line, { lines, size: 10, ask, keys: ['CLOTHING_ID', 'SELL_CODE'], moved: page.refresh });
        return now && number(now, 'BILLSUB_NUMS');
      },
      // Sends the new total without `add`, unlike `addPiece`, which sends an increase of one.
      save(nums, _field, line) {
        const params = { ...bill, ...keysOf(line), nums };
        return send({ service: 'B630', params, failed: '更新退货数量失败', readAnew: page.refresh });
      },
      // Only the two sums depend on the quantity, so they are rewritten in place and the list
      // isn't read again. The quantity comes from the field's saved text.
      saved(field, _change, line) {
        tellLists();
        const { sum, tagSum } = sumsOf(line, Number(savedText(field)));
        $(field).closest('.line').find('.sum').text(sum).end().find('.tag-sum').text(tagSum);
      },
    });
    bindTexts('.list', '.remark', (remark, line) =>
      send({ service: 'B631', params: { ...bill, ...keysOf(line), remark }, failed: '更新明细数据失败' }),
    );
    $('textarea').on('input', ({ currentTarget }) => void $(currentTarget).autoHeight());
    void head.load();
    onPull(page.refresh);
  },

  refresh() {
    void head.load();
    whenLeft('.list', lines.refresh);
  },

  // Camera and typed input share one code box, so both end in `addPiece`.
  scan: () => code.scan(),
  onScanner: (typed: string) => code.take(typed),
  onChooseSellType: () => head.choose('bill_selltype', '请选择单据类型', sellTypes, ['DICT_NAME', 'DICT_NAME']),
  onChooseSort: () => head.choose('bill_style_sort', '请选择货品分类', categories, ['DICT_NAME', 'DICT_NAME']),

  // Only the bill's keys are sent, so this acts on the whole bill. Header and lines are read anew
  // because either may differ afterwards.
  synchronousOrder() {
    const texts = { confirm: '确定按已批同步退货？', failed: '同步数据失败' };
    return changeLines({ service: 'B636', params: bill, ...texts, readAnew: page.refresh });
  },

  onDeleteItem(line: ServerRecord) {
    const texts = { confirm: '确定删除改货品？', failed: '删除货品失败', done: '删除成功' };
    return changeLines({ service: 'B632', params: { ...bill, ...keysOf(line) }, ...texts, readAnew: page.refresh });
  },

  onOrderDelete: () =>
    whenSaved(async () => {
      const texts = { confirm: '确定删除扫描退货单？', failed: '删除扫描退货单失败', done: '删除成功' };
      // The lists are told only if the bill has really ended; a declined question or a failure
      // leaves them alone.
      if (await endBill({ service: 'B637', params: bill, ...texts })) tellLists();
    }),

  onOrderSummit: () =>
    whenSaved(async () => {
      if (!(await VekApiUI.confirmPop('单据提交后不能撤回，确认要提交？'))) return;
      // The stock check stands between the question and the submission. If it fails, the bill is
      // not submitted and stays open for changes.
      if (!(await readFirst(() => request('B8R5', bill), '检查库存失败'))) return;
      const texts = { failed: '提交扫描退货单失败', done: '提交成功' };
      // The bill is dated with the day of submission, taken only now, so a window left open
      // overnight doesn't send yesterday's date.
      const params = { ...bill, suredate: today() };
      if (await endBill({ service: 'B638', params, ...texts })) tellLists();
    }),

  /** The window's header calls this before the window closes, and waits for the answer. */
  onKeyBackCall: finish,
});
