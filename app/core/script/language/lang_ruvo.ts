import { Lang } from 'core';

Lang.register({
  DIAO_PAI_JIA: { 'zh-cn': '零售价', 'zh-tw': '零售價', 'en-us': 'Retail price' },
  DIAO_PAI_ZONGE: { 'zh-cn': '零售总额', 'zh-tw': '零售總額', 'en-us': 'Retail total' },
  DIAO_PAI_JINE: { 'zh-cn': '零售金额', 'zh-tw': '零售金額', 'en-us': 'Retail amount' },
  YAN_SE: { 'zh-cn': '规格1', 'zh-tw': '規格1', 'en-us': 'Specification 1' },
  CHI_MA: { 'zh-cn': '规格2', 'zh-tw': '規格2', 'en-us': 'Specification 2' },
  BAN_XING: { 'zh-cn': '规格3', 'zh-tw': '規格3', 'en-us': 'Specification 3' },
  SHI_CHUAN: { 'zh-cn': '试茶', 'zh-tw': '試茶', 'en-us': 'Tea tasting' },
  KUAN_SHI_LEI_BIE: { 'zh-cn': '产品类别', 'zh-tw': '產品類別', 'en-us': 'Product category' },
  XING_XIANG_GU_WEN: { 'zh-cn': '专属茶艺师', 'zh-tw': '專屬茶藝師', 'en-us': 'Tea master' },
  CHENG_JIAO_QU_DAO: { 'zh-cn': '购买用途', 'zh-tw': '購買用途', 'en-us': 'Purpose' },
});
