/** The cashier sells what the store has, and in a presale what has yet to come. Each kind opens the pages of its own folder. */
export const isPresale = location.pathname.includes('/html/presale/');

/** All that differs between the two. */
export const mode = isPresale
  ? {
      folder: 'html/presale',
      checkoutTitle: '添加会员',
      /** What the server is to check before checkout: here before the cashier calculates, there before he submits. */
      checktype: '2',
      /** The ways of crediting a sale that ask for a clerk on every line. */
      lineClerkSplits: ['1'],
      cartWindow: 'presale_shop_cart',
      paymentTitle: '结算',
      /** The same for the checkout itself. */
      lastChecktype: '0',
      /** The flag of the pay type that takes what the others leave. */
      mainPayType: 'DEFAULT_PRESALE',
      services: { amounts: 'PresaleCaclPayAmount', savePayType: 'PresaleSavePayType', submit: 'PresaleSubmit', notify: 'BD1R' },
    }
  : {
      folder: 'html/shop',
      checkoutTitle: '订单信息',
      checktype: '0',
      lineClerkSplits: ['1', '2'],
      cartWindow: 'shop_cart',
      paymentTitle: '付款',
      lastChecktype: '2',
      mainPayType: 'DEFAULT_MOBILE',
      services: { amounts: 'CheckOutCaclPayAmount', savePayType: 'CheckOutSavePayType', submit: 'MiraBillsSubmitCheckOut', notify: 'BC4F' },
    };
