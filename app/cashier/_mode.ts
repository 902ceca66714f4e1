/** A sale is of goods that the store has, a presale of goods that have yet to come. Each opens the pages of its own folder. */
export const isPresale = location.pathname.includes('/html/presale/');

/** What differs between a sale and a presale, apart from the few steps that only one of them has. */
export const mode = isPresale
  ? {
      /** The cashier's name on the home page. */
      name: '无货预售',
      folder: 'html/presale',
      cartWindow: 'presale_shop_cart',
      checkoutTitle: '添加会员',
      paymentTitle: '结算',
      /**
       * The `checktype` of the server's checks before the checkout and at its end. The cart sends a text, the checkout a number.
       */
      checktypes: { cart: '2', checkout: 0 },
      /** Values of the setting 5066 that demand a clerk on every line. */
      lineClerkSplits: ['1'],
      /** The field that marks the main pay type, which takes the amount that the others leave. */
      mainPayType: 'DEFAULT_PRESALE',
      /** Kinds of bill whose mobile payment is cancelled when the clerk leaves the payment page. */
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
