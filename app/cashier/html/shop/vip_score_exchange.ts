import { $, bindNumber, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, figure, number, oneAtATime, PopUp, request, rowsOf, text } from 'kit';
import { amountFor, faultOfEntry, isOffStep, type PointsExchangeInfo, pointsFor, pointsTerm } from '../../settlement/_cashOut';
import { toValidateSms, type Exchange } from '../../settlement/_cashOutSms';
import { book, giveUp } from '../../settlement/_popUps';

const { bill_id, depot_id, exchange_type } = device.page.params;
/** The member's points and the store's rules. Empty when the pop-up was opened for a scheme. */
const info: PointsExchangeInfo = Vek.getJson(device.page.params.info);

const [byRatio, byScheme] = ['0', '1'];
let kind: string | undefined;
let schemes: ServerRecord[] = [];
let scheme: ServerRecord | undefined;

const typed = () => ({ sums: String($('#sums').val() ?? ''), userscore: String($('#points').val() ?? '') });
const isFilled = () => Object.values(typed()).every((value) => Vek.isNumber(value));
const findFault = () => faultOfEntry(Vek.getFloatValue(typed().sums), Vek.getFloatValue(typed().userscore), info);

/** Before a way of exchange is chosen the button can be tapped: it then says what is missing. */
const canConfirm = () => (kind === byRatio ? isFilled() && !findFault() : kind !== byScheme || schemes.length > 0);
const showConfirm = () => void $('[tap="scoreExchange"]').toggleClass('disabled', !canConfirm());

/** Fills the other field to match the one that is typed in. */
function follow({ id, value }: HTMLInputElement): void {
  const [other, derive] = id === 'sums' ? (['#points', pointsFor] as const) : (['#sums', amountFor] as const);
  $(other).val(Vek.isNumber(value) ? derive(value, info) : '');
  showConfirm();
}

function labelOf(record: ServerRecord): string {
  const [points, amount] = ['SCHEME_SCORE', 'SCHEME_SUMS'].map((field) => number(record, field));
  const worth = points && amount && `${figure(points)}${pointsTerm()}抵${figure(amount)}元`;
  return [text(record, 'SCHEME_NAME'), worth].filter(Boolean).join('　');
}

/** A member pays a part of the bill with points: as many as she likes at the store's ratio, or by one of its schemes. */
export const page = definePage({
  ready() {
    PopUp.open(giveUp);
    page.init();
  },

  close: giveUp,

  init() {
    $('.sheet-title').text(`${pointsTerm()}抵现`);
    page.drawRatio();
    if (![byRatio, byScheme].includes(String(exchange_type))) return;
    $('.kinds').addClass('dn');
    page.onExTypeSelect(String(exchange_type));
  },

  drawRatio() {
    if (!(info.PERCENT > 0)) return void draw('.by-ratio', 'notice', { notice: '尚未设置兑换比例' });
    draw('.by-ratio', 'ratio', {
      ...info,
      term: pointsTerm(),
      most: Vek.getFloatValue(info.EX_SUMS),
      available: figure(info.VIP_SCORE),
    });
    for (const field of $<HTMLInputElement>('.by-ratio input')) {
      bindNumber(field, { min: 0 });
      $(field)
        .on('input', () => follow(field))
        .on('change', () => page.checkChange(field))
        .on('keydown', ({ key }) => void (key === 'Enter' && field.blur()));
    }
  },

  onKindTapped: (_record: unknown, option: HTMLElement): void => page.onExTypeSelect(option.getAttribute('val')!),

  onExTypeSelect(chosen: string) {
    kind = chosen;
    for (const option of $('.kinds .vek-op')) option.classList.toggle('checked', option.getAttribute('val') === kind);
    $('.unchosen').addClass('dn');
    $('.by-ratio').toggleClass('dn', kind !== byRatio);
    $('.by-scheme').toggleClass('dn', kind !== byScheme);
    showConfirm();
    if (kind === byScheme && !schemes.length) void page.getExSchemes();
  },

  async getExSchemes() {
    VekApiUI.loader.show();
    const { success, msg, data } = await request('B6W3', { depot_id, bill_id });
    schemes = success ? rowsOf(data) : [];
    if (!success) draw('.by-scheme', 'failed', { reason: msg || `查询${pointsTerm()}兑现方案失败` });
    else if (!schemes.length) draw('.by-scheme', 'notice', { notice: '没有可用的兑现方案' });
    else page.onSchemeTapped(schemes[0]);
    showConfirm();
  },

  onSchemeTapped(tapped: ServerRecord) {
    scheme = tapped;
    draw('.by-scheme', 'scheme', schemes, (one) => ({ label: labelOf(one), state: one === scheme ? 'checked' : '' }));
  },

  /** When the typing has ended, adjusts both fields until the points are worth exactly the amount. */
  checkChange(field: HTMLInputElement) {
    if (!Vek.isNumber(field.value.replace(/\.$/, ''))) return;
    if (field.id === 'sums') $('#points').val(pointsFor(field.value, info));
    const amount = amountFor(typed().userscore, info);
    $('#sums').val(amount);
    $('#points').val(pointsFor(amount, info));
    void page.doCheckExScore();
  },

  async doCheckExScore() {
    showConfirm();
    const fault = findFault();
    if (!fault) return;
    await VekApiUI.showToast(fault);
    // The cursor isn't taken out of the amount's field, where the clerk may already be correcting the amount.
    if (isOffStep(Vek.getFloatValue(typed().userscore), info) && !$('#sums').is(':focus')) $('#points').trigger('focus');
  },

  scoreExchange: oneAtATime(async () => {
    // What was typed is only checked once the cursor leaves its field, which a tap on a button doesn't always bring about.
    for (const field of $('input')) field.blur();
    if (!canConfirm()) return;
    if (!kind) return void VekApiUI.showToast('请选择抵现方式：按比例或按方案');
    const exchange: Exchange = kind === byScheme ? { scheme_id: text(scheme, 'SCHEME_ID') } : typed();
    if ('scheme_id' in exchange && !exchange.scheme_id) return void VekApiUI.showToast('请选择兑现方案');
    const isConfirmed = await toValidateSms(exchange);
    if (typeof isConfirmed === 'string') return void VekApiUI.showToast(isConfirmed);
    if (!isConfirmed) return giveUp();
    await book({
      service: kind === byScheme ? 'B6W7' : 'B6W8',
      params: { depot_id, bill_id, ...exchange },
      failed: `${pointsTerm()}兑现失败`,
    });
  }),
});
