// An activity of the mall with its attachments, and its goods down to the stock of each size. The page needs a
// `<div class="bill-detail"></div>`, and its style sheet imports `mallActivity.css`. A page that knows the activity's store
// fills `.promotion-depot` and shows it.
import { $, definePage, doPhotoBrowser, loadImageUrl, onSlideIcoClick, type ServerRecord, Vek, VekApiUI } from 'core';
import {
  covered,
  draw,
  failureBlock,
  flag,
  latest,
  list,
  number,
  record,
  recordOf,
  request,
  rowsOf,
  startCarousel,
  text,
} from 'kit';
import markup from './mallActivity.html';

const bills = 'mira-service-bills/api/bills';
const promotion = `${bills}/mall/promotion`;
const method_type = 'GET';
/** The group id that stands for all styles. */
const allGoods = '-2';
const noPlans = '获取商场活动商品规划数据失败：';

/** A service whose error messages begin with `failure`. */
const telling = (service: string, failure: string) => async (params: ServerRecord) => {
  const result = await request(service, { ...params, method_type });
  return result.success ? result : { ...result, msg: failure + result.msg };
};

/**
 * Words for codes, by the name of the field and then by its value as a string.
 */
const words: Record<string, Record<string, string>> = {
  cxCaltype: { 1: '票扣', 2: '账扣' },
  calMinamount: { 1: '是', 0: '否' },
};

/** Rounds amounts, and leaves codes as they are: a code may begin with zeros. */
function shown(value: unknown): string {
  // A string counts as an amount only with a decimal point and no surplus leading zero: '12.50' is
  // rounded, while '12' and '007' stay as they are.
  const isFigure = typeof value === 'number' || /^-?(0|[1-9]\d*)\.\d+$/.test(String(value));
  const written = isFigure ? String(Vek.getFloatValue(value)) : String(value ?? '');
  // Zero is left blank, also when it came as the string '0'.
  return written === '0' ? '' : written;
}

/**
 * `words` is asked before `shown`: a `calMinamount` of 0 becomes 否, where `shown` would leave it
 * blank. The two flags come after the spread so that they replace the raw values.
 */
const billFields = (bill: ServerRecord): ServerRecord => ({
  ...Object.fromEntries(Object.entries(bill).map(([name, value]) => [name, words[name]?.[String(value)] ?? shown(value)])),
  allowVipDiscount: flag(bill, 'allowVipDiscount') ? 'checked' : '',
  allowVipScore: flag(bill, 'allowVipScore') ? 'checked' : '',
});

/** Shows the activity with this id. */
export function showMallActivity(p0320_id: string): void {
  // The id of the chosen group. `onItemClick` sets it, and the loading of plans and goods reads
  // it.
  let groupId = '';

  const groups = () => $('.goods-groups .vek-ops');
  const plans = () => $('.plans');

  // ------------------------------------------------------------------------------------------------------ Attachments

  async function getShopBillAttch(): Promise<void> {
    const box = $('.attachments');
    const track = box.find('.slides-track');
    const result = await telling(`${promotion}/file/list/${p0320_id}`, '获取商场活动附件信息失败：')({});
    const files = rowsOf(result.data);
    // Without files the whole box is hidden. After a failure it stays visible, since the message
    // goes into it.
    box.toggleClass('dn', result.success && !files.length);
    if (!result.success) return void track.empty().append(failureBlock('nodata failed', result, getShopBillAttch));
    const slides = files.map((file, index) => {
      const image = $('<img isload="0" alt="">').attr({
        loadsrc: text(file, 'attUrl'),
        img_type: ['', '4'].includes(text(file, 'type')) ? 'attachment' : 'style',
        type: '',
      });
      // `onPhotoBrowser` reads this index back to open the viewer at the tapped photo.
      return $('<div class="slide" tap="onPhotoBrowser">').attr('index', index).append(image)[0]!;
    });
    startCarousel('.attachments', slides, 8000, true);
    loadImageUrl(slides);
  }

  // ------------------------------------------------------------------------------------------------------------ Goods

  /** The groups of goods that the activity covers, or the error message. */
  async function findGroups(): Promise<ServerRecord[] | string> {
    const selected = await telling(`${promotion}/query/selected/${p0320_id}`, '获取商场活动已选商品分类失败：')({ p0320_id });
    if (!selected.success) return selected.msg;
    // The defaults only fill in missing fields. A null `isSelected` still gets through, so it is
    // caught again below.
    const { isAll, isSelected } = { isAll: false, isSelected: [], ...recordOf(selected.data) } as ServerRecord;
    // An activity for all styles gets one made-up group, and the list of groups isn't requested.
    if (flag({ isAll }, 'isAll')) return [{ group_id: allGoods, group_name: '所有款' }];
    const query = { p0320_id, groupState: 1, pageIndex: 1, pageSize: 200 };
    const all = await telling(`${bills}/goods/group/list/getData`, '获取商场活动商品分类失败：')(query);
    if (!all.success) return all.msg;
    // Accepts a single id as well as an array, and compares as strings: 12 becomes ['12'], and
    // [12, 13] becomes ['12', '13'].
    const ids = [isSelected ?? []].flat().map(String);
    return rowsOf(all.data).filter((group) => ids.includes(text(group, 'group_id')) && text(group, 'group_name'));
  }

  async function doGetShopStyle(): Promise<void> {
    const found = await findGroups();
    // Removes the notice of an earlier try; `.end()` then goes back to the card body, where a new
    // notice may be put.
    const place = $('.goods-groups .card-body').children('.nodata').remove().end();
    if (typeof found === 'string') return void failureBlock('nodata failed', { msg: found }, doGetShopStyle).appendTo(place);
    draw(groups(), 'mall-group', found);
    if (!found.length) {
      $('<div class="nodata">暂无商品分类，点击重新获取</div>')
        .on('click', () => void doGetShopStyle())
        .appendTo(place);
      return;
    }
    const [chips] = groups();
    // Chips that are taller than their box are partly cut off, and only then is `showmore` set to
    // 1.
    $('.goods-groups').attr('showmore', chips!.scrollHeight > chips!.clientHeight ? '1' : '0');
    // Opens the first group without waiting for a tap; `onItemClick` is what sets `groupId` and
    // loads the plans.
    groups().children().first().trigger('click');
  }

  const readPlans = latest(() => {
    // `groupId` is read at the time of the call, so it must be set before `readPlans` runs.
    const service = `${promotion}/mall-promotion/goods-plan/list/${p0320_id}/${groupId}`;
    return covered(telling(service, noPlans)({ p0320Id: p0320_id, groupId }));
  });

  async function getShopBillStylePlan(): Promise<void> {
    plans().empty();
    // The made-up group for all styles has no plans to ask for, so the place stays empty.
    if (groupId === allGoods) return;
    const result = await readPlans();
    // No result means that there is nothing to draw from this call, neither plans nor a message.
    if (!result) return;
    // `showSkuStock` takes the group from this attribute, so it names the group whose plans are on
    // the page.
    plans().attr('group_id', groupId);
    if (!result.success) return void failureBlock('nodata failed', result, getShopBillStylePlan).appendTo(plans());
    const found = rowsOf(result.data);
    draw(plans(), 'mall-plan', found);
    // The place was emptied before drawing, so the child at position `at` belongs to the plan at
    // the same position.
    found.forEach((plan, at) => listGoods(text(plan, 'planId'), plans().children().eq(at).find('.list')));
    if (!found.length)
      $('<div class="nodata">暂无商品规划数据，点击重新获取</div>')
        .on('click', () => void getShopBillStylePlan())
        .appendTo(plans());
  }

  /** Prepares the list of a plan's goods, which loads when the plan is first opened. */
  function listGoods(planId: string, place: JQuery): void {
    // The total from the last loaded page. Page 1 is asked with an empty total; if it reports 37,
    // page 2 sends 37 along.
    let total: number | '' = '';
    // Keeps the group of this plan, because `groupId` may have changed by the time the list is
    // opened or asks for its next page.
    const ofGroup = groupId;
    // Gives each plan's list its own selector. The id comes from the service, so it is escaped
    // where it is used as one.
    place.attr('id', `plan-${planId}`);
    list({
      at: `#${CSS.escape(`plan-${planId}`)}`,
      row: 'mall-goods',
      service: telling(`${promotion}/mall-promotion/skc/getData`, noPlans),
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize }) => ({
        p0320Id: p0320_id,
        groupId: ofGroup,
        planId,
        pageIndex,
        pageSize,
        total: pageIndex > 1 ? total : '',
        sortby: '',
      }),
      fields(goods) {
        // A stock of 0 is shown as blank with `haveNownums` '0'; a stock of 5 gives 5 and '1'.
        const nums = number(goods, 'nownums');
        return { nums: nums || '', haveNownums: nums ? '1' : '0' };
      },
      loaded: (page) => void (total = page.total),
    });
  }

  definePage({
    onPhotoBrowser(_record: unknown, slide: HTMLElement) {
      // Swaps the size in the address of each loaded picture for the full one: a part `120x160`
      // becomes `Original`.
      const images = $('.attachments img')
        .toArray()
        .map((image) => (image as HTMLImageElement).src.replace(/48x60|120x160|450x600/, 'Original'));
      doPhotoBrowser({ images, activeIndex: Number(slide.getAttribute('index')), showList: false, tapClose: false });
    },

    showAllItems(_record: unknown, arrow: HTMLElement) {
      // Any state but '1' counts as closed, including a missing one, so the first tap opens.
      const isShown = arrow.getAttribute('state') !== '1';
      $(arrow)
        .attr('state', isShown ? '1' : '0')
        .toggleClass('dw', isShown);
    },

    onItemClick(group: ServerRecord, chip: HTMLElement) {
      $(chip).addClass('checked').siblings().removeClass('checked');
      // Has to come before the plans are loaded, since they are requested for the group stored
      // here.
      groupId = text(group, 'group_id');
      void getShopBillStylePlan();
    },

    onShowStylePlanDetail: (_plan: ServerRecord, row: HTMLElement) => onSlideIcoClick(row),

    showSkuStock(goods: ServerRecord, figure: HTMLElement) {
      // Without stock there are no sizes to show, so the tap does nothing.
      if (figure.getAttribute('have') !== '1') return;
      // The plan and the group come from attributes of the surrounding elements, the style and
      // colour from the goods record.
      const params = {
        plan_id: $(figure).closest('[plan_id]').attr('plan_id'),
        group_id: plans().attr('group_id'),
        p0320_id,
        style_id: text(goods, 'style_id'),
        color_id: text(goods, 'color_id'),
      };
      VekApiUI.openPopover('html/promotion/mall/sku_stock', 'mall_promotion_sku_stock', params, 0, 0, 'auto', 'auto');
    },
  });

  // The markup goes in first, because the calls below look up their places in it.
  $('.bill-detail').append(markup);
  record({
    at: '.mall-bill',
    row: 'mall-bill-info',
    service: telling(`${promotion}/${p0320_id}`, '获取商场活动单据信息失败：'),
    fields: billFields,
  });
  // Attachments and goods load side by side, and each reports its own failure, so one doesn't hold
  // up the other.
  void getShopBillAttch();
  void doGetShopStyle();
}
