// What the editors of requests have in common: a head, then styles, then the bill is deleted or submitted.
import { $, definePage, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { covered, form, onPull, request, rowsOf, save, text } from 'kit';
import { type Code, codeBox, skuOf } from '../shared/codeBox';
import { endBill } from '../shared/endBill';
import { type Entries, type Head, headForm } from '../shared/head';
import { type Change, changeLines, finish, type Params, send, sendPiece, whenSaved } from '../shared/changes';
import markup from './_editor.html';
import { billStore, noKey, ownStore } from './_user';
import type { StockPane } from './_stocks';
import { keysOf, type StyleLines, styleLines } from './_styleLines';

type Values = Record<string, string>;
/** A service's code, or a function that sends the request in its own way. */
type Asking = (params: Params) => Promise<RequestResult>;

interface EditorOptions {
  head: {
    read: string;
    /** The code that both creates the bill and saves its head, with the parameters for each. */
    save: string;
    created: (values: Values) => Params;
    saved: (values: Values, record: ServerRecord) => Params;
    labels?: Values;
    failed: string;
  };
  createFailed: string;
  /** The fields that have to be filled in before the bill can be created, with the message for each that is missing. */
  demands: Values;
  /** `query` holds the parameters besides the bill's key with which the head and the styles are read. */
  styles: { service: string; query?: Params; heads: string; colors: string; stocks: StockPane[]; hasSellCode?: boolean };
  setQuantity: [service: string, failed: string];
  /** Adds one piece. */
  addSku: (p0670_id: string, clothing_id: string) => Change;
  removeStyle: string;
  remove: [service: string, failed: string];
  submit: [service: string | Asking, failed: string];
  /** Tells the list of bills that this one has changed. */
  changed: () => void;
}

export interface Editor {
  head: Head;
  /** The bill's lines; undefined until there is a bill. */
  lines: () => StyleLines | undefined;
  billId: () => string;
  exists: () => boolean;
}

/** The warehouses that a service offers to the store. They may change, so each chooser asks anew. */
export function partners(service: string): Entries {
  let known: ServerRecord[] = [];
  return async () => {
    const { success, msg, data } = await covered(request(service, { department_id: ownStore(), start: 0, end: 1000 }));
    if (!success) return void VekApiUI.showToast(msg || '获取数据失败');
    const found = rowsOf(data);
    if (found.length) known = found;
    return known;
  };
}

export function editor(options: EditorOptions): Editor {
  const { head: headCodes, styles, changed } = options;
  const { params } = device.page;
  const billId = () => text(params, 'p0670_id');
  const exists = () => Boolean(billId());
  const bill = () => ({ p0670_id: billId() });
  let lines: StyleLines | undefined;
  let isHeadRead = false;
  $(document.body).append(markup);
  $('form').before($('.input-con')).toggleClass('dn', exists());

  const head = headForm({
    exists,
    read: () => [headCodes.read, { ...bill(), ...styles.query }],
    save: (values, record) => [headCodes.save, { ...bill(), depot_id: billStore(), ...headCodes.saved(values, record) }],
    labels: headCodes.labels,
    failed: headCodes.failed,
    loaded() {
      isHeadRead = true;
      lines?.askStocks();
    },
  });

  function showAnew(): void {
    changed();
    showState();
  }

  function showState(): void {
    $('.saved').toggleClass('dn', !exists());
    $('.new').toggleClass('dn', exists());
    if (!exists()) return;
    void head.load();
    if (lines) return lines.refresh();
    lines = styleLines({
      p0670_id: billId(),
      service: styles.service,
      query: styles.query,
      codes: styles,
      stocks: styles.stocks,
      knowsPlaces: () => isHeadRead,
      hasSellCode: styles.hasSellCode,
      async save(sku, nums) {
        const [service, failed] = options.setQuantity;
        const isSaved = await send({ service, params: { ...sku, nums }, failed, readAnew: showAnew });
        if (isSaved) changed();
        return isSaved;
      },
    });
  }

  async function book(code: Code): Promise<boolean> {
    const clothing_id = skuOf(code);
    if (!clothing_id) return false;
    if (!(await sendPiece(options.addSku(billId(), clothing_id)))) return false;
    changed();
    lines?.refresh();
    return true;
  }

  /** Deletes or submits the bill, once all that was typed is saved. */
  const end = ([service, failed]: EditorOptions['submit'], confirm: string, done: string) =>
    whenSaved(async () => {
      if (!exists()) return void VekApiUI.showToast(noKey);
      if (await endBill({ service, params: bill(), confirm, failed, done })) changed();
    });

  const code = codeBox(book);
  $('textarea').on('input', ({ currentTarget }) => void $(currentTarget).autoHeight());

  onPull(showState);
  definePage({
    refresh: showState,

    async onOrderCreate() {
      if (form.isMissing(options.demands)) return;
      const sent = { depot_id: billStore(), ...headCodes.created(form.values()) };
      const created = await save({ service: headCodes.save, params: sent, failed: options.createFailed });
      if (!created) return;
      const key = text(created.data, 'V_BILL_NO');
      if (!key) return void VekApiUI.showToast(options.createFailed);
      params.p0670_id = key;
      changed();
      showState();
    },

    onOrderDelete: () => end(options.remove, '确定要删除申请单？', '删除成功'),
    onOrderSummit: () => end(options.submit, '单据提交后不能撤回，确认要提交？', '提交成功'),
    scan: () => code.scan(),
    onScanner: (typed: string) => code.take(typed),

    /** Deletes a style after all quantities are saved: one that is still on its way would bring the style back. */
    onDeleteStyle(line: ServerRecord) {
      const texts = { confirm: '确定删除该款式？', failed: '删除单据明细失败' };
      const params = { ...bill(), ...keysOf(line) };
      return changeLines({ service: options.removeStyle, params, ...texts, readAnew: showAnew });
    },

    /** The window's header calls this before the window closes, and waits for the answer. */
    onKeyBackCall: finish,
  });

  showState();
  return { head, lines: () => lines, billId, exists };
}
