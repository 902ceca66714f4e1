/*
 * Sets up the shared sales list for the user's own bills or for those of her store. The filter
 * reads the active tab and the checked state from the page at each query, so a change needs no
 * more than a reload.
 */
import { $, definePage, getClerkID, onVekOpClick, VekApiUI } from 'core';
import { ownStore } from '../../../../_user';
import { reloadSales, showSales } from '../../../_sales';

const services = 'keloBrelService.service.sale';
const [mine, ofStore] = ['0', '1'];

const whose = () => $('.vektab.active').attr('val');

/** The sales of the user, or of her whole store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const tabs = [
      { name: '我的', attr: { val: mine } },
      { name: '本店', attr: { val: ofStore } },
    ];
    $('.tabs').createVekTab({ borderBottom: true, tabs, onTabSelected: reloadSales });
    const clerk_id = getClerkID();
    // Without a clerk no list is made, and changing tabs then reloads nothing.
    if (!clerk_id) return;
    showSales({
      rows: `${services}.SalesInvoiceQueryDAOService`,
      total: `${services}.SalesInvoiceQueryTotalService`,
      period: '1',
      filter: ({ start, end }, invoice_id) => ({
        clerk_id,
        depot_id: ownStore(),
        choose: whose(),
        filter_type: $('.filter .checked').attr('val'),
        invoice_id,
        start_date: `${start} 00:00:00`,
        end_date: `${end} 23:59:59`,
      }),
      paging: (pageindex, pagesize) => ({ pageindex, pagesize }),
      // On her own tab the clerk would be herself on each bill, so the name is blanked.
      fields: () => (whose() === mine ? { clerk: '' } : {}),
    });
  },

  chooseState(_record: unknown, option: HTMLElement) {
    onVekOpClick(option, (_isChosen, _option, hasChanged) => {
      // The text goes to all the matched elements, but only the one with class "dw" is clicked.
      $('.input-con .slide-ico').text($(option).text()).filter('.dw').trigger('click');
      if (hasChanged) reloadSales();
    });
  },
});
