/** The cashier sells what the store has, and in a presale what has yet to come. Each kind opens the pages of its own folder. */
export const isPresale = location.pathname.includes('/html/presale/');

/** What differs between the two, apart from the few steps that only one of them has. */
export const mode = isPresale
  ? {
      /** As the home page calls it. */
      name: '无货预售',
      folder: 'html/presale',
      cartWindow: 'presale_shop_cart',
      checkoutTitle: '添加会员',
      paymentTitle: '结算',
      /** The server's checks before the checkout, and those at its end. The cart names them by a text, the checkout by a number. */
      checktypes: { cart: '2', checkout: 0 },
      /** The ways of crediting a sale that ask for a clerk on every line. */
      lineClerkSplits: ['1'],
      /** The flag of the pay type that takes what the others leave. */
      mainPayType: 'DEFAULT_PRESALE',
      /** Kinds of bill whose mobile payment is cancelled when the clerk leaves it. */
      cancelledBillTypes: ['0', '1', '3', '10', '18', '19', '23'],
      services: {
        amounts: 'PresaleCaclPayAmount',
        savePayType: 'PresaleSavePayType',
        submit: 'PresaleSubmit',
        notify: 'BD1R',
      },
    }
  : {
      name: '收银',
      folder: 'html/shop',
      cartWindow: 'shop_cart',
      checkoutTitle: '订单信息',
      paymentTitle: '付款',
      checktypes: { cart: '0', checkout: 2 },
      lineClerkSplits: ['1', '2'],
      mainPayType: 'DEFAULT_MOBILE',
      cancelledBillTypes: ['0', '1', '3', '10', '18', '19', '23', '25', '26'],
      services: {
        amounts: 'CheckOutCaclPayAmount',
        savePayType: 'CheckOutSavePayType',
        submit: 'MiraBillsSubmitCheckOut',
        notify: 'BC4F',
      },
    };
