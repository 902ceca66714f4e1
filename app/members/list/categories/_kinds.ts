import { html, type Markup, VekApi } from 'core';

/** A view of the list, by the `query_type` and `query_type_sub` that the service takes. */
export interface View {
  name: string;
  type: string;
  sub: string;
}

export interface Kind {
  name: string;
  /**
   * Says which members the card counts; `<wbr>` marks where a narrow card may break the line. Plans have no remark: their card
   * tells the numbers of both views.
   */
  remark?: Markup;
  icon: string;
  color: string;
  views: View[];
}

const views = (type: string, ...names: string[]): View[] => names.map((name, at) => ({ name, type, sub: String(at) }));
const planViews = (toApprove: string, toSumUp: string): View[] => [
  { name: '待审批', type: toApprove, sub: '' },
  { name: '待总结', type: toSumUp, sub: '' },
];

/** The kinds of members that a store works with, in the order of their cards. */
const kinds: Kind[] = [
  {
    name: '消费会员',
    remark: html`近30天<wbr>有消费`,
    icon: 'icon-ea28',
    color: '#00C880',
    views: views('3', '近30天消费', '近90天消费', '近半年消费'),
  },
  {
    name: '休眠会员',
    remark: html`近半年<wbr>无消费`,
    icon: 'icon-e909',
    color: '#FBB508',
    views: views('4', '近半年无消费', '近90天无消费', '近30天无消费'),
  },
  {
    name: '生日会员',
    remark: html`本月<wbr>生日会员`,
    icon: 'icon-ec22',
    color: '#4691E1',
    views: views('2', '本月生日', '近30天生日', '今日生日'),
  },
  {
    name: '关注会员',
    remark: html`已关注<wbr>的会员`,
    icon: 'icon-ec28',
    color: '#F6514F',
    views: views('1', '已关注', '未关注'),
  },
  { name: '返单计划会员', icon: 'icon-ec24', color: '#FD8A47', views: planViews('6', '7') },
  { name: '感动计划会员', icon: 'icon-ec25', color: '#42AFF2', views: planViews('8', '9') },
];

/** How many cards an edition shows if it has no plans, or only one sort of them. */
const fewerCards: Record<string, number> = { ozk: 4, ozk001: 4, ozk002: 4, vuq: 4, dral: 5 };

export const kindsOfEdition = (): Kind[] => kinds.slice(0, fewerCards[VekApi.appConfig().channel ?? '']);

/** The kind whose own window is opened with this `filter_condition`. */
export const findKind = (type: string): Kind | undefined => kinds.find(({ views: [first] }) => first!.type === type);

/** The views whose members are counted on a kind's card. */
export const countedOn = (kind: Kind): View[] => (kind.remark ? kind.views.slice(0, 1) : kind.views);

export const keyOf = ({ type, sub }: View): string => `${type}/${sub}`;
