import { definePage, type ServerRecord, VekApiUI } from 'core';
import { draw } from 'kit';

const { preWin, preFrame } = device.page.params;

const banks = `中国工商银行 中国农业银行 中国银行 中国建设银行 交通银行 中国邮政储蓄银行 招商银行 浦发银行 中信银行 中国光大银行
  华夏银行 中国民生银行 广发银行 兴业银行 平安银行 浙商银行 北京银行 上海银行 宁波银行 杭州银行`.split(/\s+/);

/** Lets the user choose a bank by its name. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    draw(
      '.list',
      'row',
      banks.map((name) => ({ name })),
    );
  },

  onChooseBankClick({ name }: ServerRecord) {
    VekApiUI.sendEvent('onChooseBank', name, preWin, preFrame);
    device.windows.close();
  },
});
