import { definePage } from 'core';
import { readByCode } from '../../_sale';
import { showCodeDialog } from '../../checkout/_codeDialog';

const { iccard_id } = device.page.params;

/** Asks for the code that the holder of a stored-value card gets. The server checks it when the card goes on the bill. */
definePage({
  ready() {
    showCodeDialog({
      title: '储值卡短信验证',
      hint: `验证码将发送给储值卡${iccard_id}的持卡人`,
      send: async () => !!(await readByCode('BCY0', { iccard_id }, '发送验证码失败')),
      check: async (code) => code,
    });
  },
});
