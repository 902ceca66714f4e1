import { Lang } from 'core';

Lang.register({
  YOU_HUI_QUAN: { 'zh-cn': '优惠券', 'zh-tw': '優惠券', 'en-us': 'Coupon' },
  JI_FEN: { 'zh-cn': '积分', 'zh-tw': '積分', 'en-us': 'Points' },
  JI_FEN_HUAN_QUAN: { 'zh-cn': '积分换券', 'zh-tw': '積分換券', 'en-us': 'Points for coupons' },
  DIAO_PAI_JIA: { 'zh-cn': '吊牌价', 'zh-tw': '吊牌價', 'en-us': 'Tag price' },
  DIAO_PAI_ZONGE: { 'zh-cn': '吊牌总额', 'zh-tw': '吊牌總額', 'en-us': 'Tag total' },
  DIAO_PAI_JINE: { 'zh-cn': '吊牌金额', 'zh-tw': '吊牌金額', 'en-us': 'Tag amount' },
  YAN_SE: { 'zh-cn': '颜色', 'zh-tw': '顏色', 'en-us': 'Colour' },
  CHI_MA: { 'zh-cn': '尺码', 'zh-tw': '尺碼', 'en-us': 'Size' },
  BAN_XING: { 'zh-cn': '版型', 'zh-tw': '版型', 'en-us': 'Fit' },
  SHI_CHUAN: { 'zh-cn': '试穿', 'zh-tw': '試穿', 'en-us': 'Try-on' },
  KUAN_SHI_LEI_BIE: { 'zh-cn': '款式类别', 'zh-tw': '款式類別', 'en-us': 'Style category' },
  XING_XIANG_GU_WEN: { 'zh-cn': '形象顾问', 'zh-tw': '形象顧問', 'en-us': 'Image consultant' },
  CHENG_JIAO_QU_DAO: { 'zh-cn': '成交渠道', 'zh-tw': '成交管道', 'en-us': 'Deal channel' },
});
