/*
 * Lists, ten at a time, the members who got the message whose id came with the page's params,
 * drawn with the same row fields as the list for choosing receivers.
 */
import { $, definePage, getClerkID, VekApiUI } from 'core';
import { list, request } from 'kit';
import { mobileApi, receiverFields } from '../../_receivers';

const { msg_id } = device.page.params;

/** The members who got one of the user's messages. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      async service(params) {
        if (!getClerkID()) return { success: false, msg: '获取导购编号失败', data: '' };
        return request(`${mobileApi}/Mobile_Output_MsgRecordVipList`, params);
      },
      pageSize: 10,
      row: 'member',
      // The service counts its pages from 0.
      query: ({ page: number, size: pagesize }) => ({ pageindex: number - 1, pagesize, msg_id }),
      fields: receiverFields,
      // This page defines no handler for a tapped member, so the rows lose their `tap` after
      // loading.
      loaded: ({ list: place }) => void $(place).find('.row').removeAttr('tap'),
    });
  },
});
