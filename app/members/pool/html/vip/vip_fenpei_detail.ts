/*
 * Shows one clerk's members in one of two modes, fixed by isVipTranslate when the window opens.
 * For a transfer the rows can be ticked, and onNext moves the chosen members to another clerk.
 * Otherwise each row has a button that unbinds its member, and a tap opens the member's details.
 * Both ways end in change, which saves, drops the ticks, reloads the list and tells the opener.
 * The parts of the request are fetched through page, so an edition can replace them.
 */
import { $, Brel, definePage, html, type ServerRecord, toVipDetail, VekApi, VekApiUI } from 'core';
import { because, oneAtATime, save, text } from 'kit';
import { chosen } from '../../_chosen';
import { conditions } from '../../_conditions';
import { idOf, listMembers, openSearch, type PoolList, searchText, type Source, sourceOf, startSearch } from '../../_members';

const { params } = device.page;
const clerkId = text(params, 'vip_extend_id');
/** True when members are handed over to another clerk. Otherwise they are unbound one by one. */
const isTransfer = String(params.isVipTranslate) === '1';

let members: PoolList;

/** Tells the page that lists the store's clerks about each change. */
const tellOpener = () => void (params.eventName && VekApiUI.sendEvent(params.eventName));

/** The members whom one clerk looks after. */
export const page = definePage({
  ready() {
    openSearch(page);
    $('.whose').text(isTransfer ? `选择要从 ${text(params, 'vip_extend')} 转出的会员` : `${text(params, 'vip_extend')} 的会员`);
    $('.list').toggleClass('show-choose', isTransfer);
    $('.foot-bar').toggleClass('dn', !isTransfer);
    members = listMembers(page.getSource(), {
      fields: (member) => ({
        isChoosable: isTransfer,
        VIP_CHECKED: chosen.tickOf(idOf(member)),
        buttons: isTransfer ? '' : html`<button type="button" class="btn small plain" tap="onRemoveOne">解绑</button>`,
      }),
      loaded: chosen.onRows,
    });
    chosen.startChoosing({ askAll: members.askAll, action: page.nameTransfer });
  },

  drawFilter: () => conditions.drawConditions({ showsOrder: true, changed: () => page.doSearch() }),

  getSource: (): Source => sourceOf('VipHomePageQueryService', () => ({ ...conditions.query(), vip_extend_id: clerkId })),

  // The total goes unused here, but an edition's version of this label shows it.
  nameTransfer: (count: number, _total: number): string => (count ? `转移（${count}）` : '转移'),

  refresh(): void {
    // The ticks go first, because the rows read them while they are drawn.
    chosen.clear();
    members.reload();
  },
  onUserlog: () => page.refresh(),
  doSearch: (key?: unknown): void => startSearch(key, () => page.refresh()),

  openMember(member: ServerRecord, row: HTMLElement) {
    if (isTransfer) chosen.tick(idOf(member));
    else toVipDetail(row, idOf(member));
  },

  /** The members to hand over. Without ids the server takes all of the clerk's members that the search text finds. */
  getTransferred(): ServerRecord {
    // The request carries the search text but no query_type. So an empty vip_id is sent just when
    // all are chosen and query_type is '0'; under another condition the ids are listed, such as
    // 4,9, or the server would take members whom the list doesn't show.
    const isFiltered = conditions.query().query_type !== '0';
    return { vip_id: chosen.isAll() && !isFiltered ? '' : chosen.ids().join(), search_key: searchText() };
  },

  /** The member to unbind. */
  getUnbound: (member: ServerRecord): ServerRecord => ({ vip_id: idOf(member), search_key: '' }),

  whoChanges: () => {
    const { USERNAME: create_name, DEPARTID: department_id } = VekApi.getLoginUser();
    return { old_clerk_id: clerkId, op_type: isTransfer ? '1' : '0', create_name, department_id };
  },

  onNext: oneAtATime(async () => {
    const count = chosen.ids().length;
    if (!count) return;
    // Taken before the clerk is chosen and the question answered, so the request holds the members
    // who were ticked at the tap.
    const moved = page.getTransferred();
    const clerk = await Brel.chooseClerk({ depot_id: VekApi.getLoginUser().DEPARTID });
    if (!clerk) return;
    const code = text(clerk, 'clerk_code');
    // Name 沈佳慧 with code manager gives 沈佳慧[manager]; without a code the brackets are left out.
    const name = `${text(clerk, 'clerk_name')}${code && `[${code}]`}`;
    const question = html`确定要将所选<b class="text-accent">${count}位会员</b>的专属导购更改为<b class="text-success">${name}</b>?`;
    // The question is asked here, so the options passed to change hold no confirm and save doesn't
    // ask a second time.
    if (!(await VekApiUI.confirmPop({ html: question, sureText: '立刻转移', cancelText: '取消' }))) return;
    await page.change(
      { ...moved, new_clerk_id: text(clerk, 'clerk_id'), new_clerk_name: name },
      {
        done: '会员转移成功',
        failed: because('会员转移失败'),
      },
    );
  }),

  async onRemoveOne(member: ServerRecord) {
    const options = { confirm: '是否确定解绑会员？', done: '解绑成功', failed: '解绑失败' };
    // The empty new_clerk_id stands where a transfer names the new clerk.
    await page.change({ ...page.getUnbound(member), new_clerk_id: '' }, options);
  },

  async change(moved: ServerRecord, options: Pick<Parameters<typeof save>[0], 'confirm' | 'done' | 'failed'>) {
    const service = 'keloBrelService.service.vip.VipCommonPoolByclerkerUpdateService';
    // When nothing was saved, the ticks stay and the opener hears nothing, so the user can try
    // again.
    if (!(await save({ service, params: { ...page.whoChanges(), ...moved }, ...options, repeatable: true }))) return;
    page.refresh();
    tellOpener();
  },
});
