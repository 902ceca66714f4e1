/*
 * Lets a user write a post from photos, a text, a brand group and linked goods, preview it and
 * save it. Opening the page loads the brand groups first and then the goods it was opened from, if
 * any. `styles` is the shared state: linking, choosing and deleting goods change it, `drawStyles`
 * tidies and shows it, and preview and saving read it. The preview works on local data alone,
 * while saving uploads the photos before it sends the post.
 */
import { $, Dates, definePage, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, draw, form, mediaField, type MediaField, money, oneAtATime, recordOf, request, save, text, today } from 'kit';
import { onAreaStock, togglePanel } from '../../../../goods/shared/goodsRow';
import { communityQuery, communityService, mine } from '../../../shared/show';
import { askBrandGroups } from '../../_brandGroups';

const { enterType, stycolver_id } = device.page.params;
/** A photo show that is written from goods sharing needs linked goods, because customers buy through it. */
const mustLinkGoods = enterType === 'share_shop';
/** From this number of brand groups on, the groups are folded to three lines. */
const manyGroups = 10;

/**
 * Set in `ready`, so nothing may use it earlier.
 */
let photos: MediaField;
/** The goods that the photos show, by the ids of their style colours. */
let styles: Record<string, ServerRecord> = {};

const say = (words: string): void => void VekApiUI.showToast(words, 1000);

function askForWords(): void {
  say('说点什么吧');
  form.fill('content', '');
  VekApiUI.focusInput(form.field('content'));
}

/** Posts photos of dressed goods. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    photos = mediaField('#photos', { capture: { quality: 100 }, full: '最多只能选择9张' });
    $('.publication').toggleClass('dn', isStoreUser());
    $('.linked').toggleClass('dn', !mustLinkGoods);
    void page.loadBrandGroups();
  },

  async loadBrandGroups() {
    const service = 'com.kelo.kav.app.service.menu.QueryBrandGroupCodeService';
    const found = await covered(askBrandGroups(() => request(service, { user_id: VekApi.getLoginUser().USERID })));
    // A string is the reason why there are no groups. An empty list is a valid answer without a
    // reason, so it gets a default one.
    const [groups, reason] = typeof found === 'string' ? [[], found] : [found, '暂无品牌集合'];
    draw(form.field('brandGroupCode'), 'brand', groups).toggleClass('dn', !groups.length);
    if (groups[0]) form.fill('brandGroupCode', groups[0].code);
    // Nine groups hide the unfolding icon, ten show it.
    $('.brands .slide-ico').toggleClass('dn', groups.length < manyGroups);
    $('.no-brands')
      .text(`${reason}，点击重新获取`)
      .toggleClass('dn', groups.length > 0);
    if (stycolver_id) await page.linkGivenStyle();
  },

  showAllItems(_: unknown, icon: HTMLElement) {
    // An icon never tapped has no `val`, which counts as folded, so the first tap opens.
    const isOpen = icon.getAttribute('val') !== '1';
    $(icon)
      .attr('val', isOpen ? '1' : '0')
      .toggleClass('dw', isOpen);
    form.field('brandGroupCode').toggleClass('folded', !isOpen);
  },

  /** Links the goods from which the page was opened. */
  async linkGivenStyle() {
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    const service = 'keloBrelService.service.clothing.QueryProductByStycolverIdService';
    const { success, msg, data } = await covered(request(service, { user_id, depot_id, stycolver_id }));
    const style = success ? recordOf(data) : undefined;
    if (!style) return void VekApiUI.showToast(msg || '获取商品信息失败');
    // Replaces whatever was linked before. `drawStyles` keeps the entry only if the record carries
    // the same id.
    styles = { [stycolver_id]: style };
    page.drawStyles();
  },

  async onChooseStyle() {
    const brand_group = form.value('brandGroupCode');
    if (!brand_group) return void VekApiUI.showToast('请先选择品牌');
    const answer = await VekApiUI.ask({
      url: 'base',
      name: 'choose_photoshow_style',
      inWindow: true,
      eventName: 'onChoosePhotoshowStyle',
      params: { title: '选择商品', content: 'html/user/photoshow_style', brand_group, selects: styles },
    });
    // There is no answer to apply, so the earlier choice stays.
    if (!answer) return;
    // The chosen goods may belong to several brand groups, but the post belongs to one.
    const isOffered = form.field('brandGroupCode').children(`[val="${CSS.escape(answer.brand_group)}"]`).length > 0;
    if (isOffered) form.fill('brandGroupCode', answer.brand_group);
    if (VekApi.isObject(answer.styles)) styles = answer.styles;
    page.drawStyles();
  },

  drawStyles() {
    // Drops entries whose key differs from the id in their record, such as key 12 with a record
    // for 13. Deleting and saving rely on this, as both go by the keys.
    styles = Object.fromEntries(Object.entries(styles).filter(([id, style]) => text(style, 'STYCOLVER_ID') === id));
    draw('.styles', 'style', Object.values(styles), (style) => ({ price: money(text(style, 'STYCOLVER_JPRICE')) }));
  },

  onDeleteStyleItem(style: ServerRecord) {
    delete styles[text(style, 'STYCOLVER_ID')];
    page.drawStyles();
  },

  async stockSlideCall(style: ServerRecord, icon: HTMLElement) {
    // The panel has to be open before scrolling, otherwise its height wouldn't count. Closing it
    // scrolls nothing.
    await togglePanel(style, icon);
    if ($(icon).hasClass('dw')) $(icon).closest('.style-list-item')[0]!.scrollIntoView({ block: 'nearest' });
  },

  onAreaStock,

  /** The header's button: shows the post as colleagues will see it. */
  onRightBtnClick() {
    const content = String(form.field('content').val());
    if (!content) return askForWords();
    if (!photos.count()) return void VekApiUI.showToast('请选择图片');
    const { USERNAME: createName, USERPHOTO: userImg } = VekApi.getLoginUser();
    // Builds the record in the shape that the photo show page reads, hence the renamed goods
    // fields. The current time serves as an id because that page ignores a draft without one.
    const photoshow = {
      content,
      photoes: photos.shown().map(({ path }) => ({ imgUrl: path })),
      productList: Object.entries(styles).map(([stycolverId, style]) => ({
        stycolverId,
        styleName: text(style, 'STYLE_NAME'),
        imgUrl: text(style, 'STYCOLVER_IMG'),
        colorName: text(style, 'COLOR_NAME'),
        jPrice: text(style, 'STYCOLVER_JPRICE'),
      })),
      createName,
      userImg,
      saleDate: today(),
      saleTime: Dates.format(new Date(), 'HH:mm'),
      photoshowId: Date.now(),
    };
    VekApiUI.openWindow('base', 'photoshowInfo', { title: '美照详情', content: 'html/user/photoshow', photoshow });
  },

  onSave: oneAtATime(async () => {
    const { content, type, brandGroupCode } = form.values();
    const stycolverIds = Object.keys(styles).join();
    // The checks come before the upload, so that an incomplete post doesn't cost the user the wait
    // for it.
    if (!content) return askForWords();
    if (!brandGroupCode) return say('请选择品牌集合');
    if (mustLinkGoods && !stycolverIds) return void VekApiUI.showToast('请先关联商品');
    const sent = await photos.uploadOrRetry('请选择图片');
    if (!sent) return;
    const { USERID: user_id, DEPARTID: departmentId } = VekApi.getLoginUser();
    // `lookUp` gives a way to tell whether the post was stored: the first page of the user's own
    // posts, with the first photo's uploaded path as proof. That needs at least one photo.
    const saved = await save({
      service: 'keloBrelService.service.photoShow.SavePCPhotoShowService',
      params: {
        title: ' ',
        content,
        status: 1,
        type,
        brandGroupCode,
        stycolverIds,
        imgUrls: sent.map(({ path }) => path).join(),
        user_id,
        departmentId,
        source: '1',
      },
      done: '保存成功',
      failed: '新增美照晒晒失败',
      lookUp: {
        service: communityService,
        params: communityQuery({ page: 1, size: 15, tab: mine }),
        proof: sent[0]!.path,
      },
      close: true,
    });
    // Sent only after success. Listeners depend on this exact spelling.
    if (saved) VekApiUI.sendEvent('onRefreshPhowtoshow');
  }),
});
