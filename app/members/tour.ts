/*
 * Maps page paths to the titles and parameters they open with, computed from the records where a
 * member is needed.
 */
import type { Openings, Records } from '../../tools/tour';

/** A member whom the clerk looks after. */
const member = (db: Records) => db.members.find(({ clerkId, mobile, cardNo }) => clerkId === '3001' && mobile && cardNo)!;

const contact = (type: string) => (db: Records) => {
  // Throws when no member matches, since the `!` in `member` checks nothing at run time.
  const { id, name, mobile } = member(db);
  return { type, vips: id, vip_ps: mobile, vip_name: name };
};

/**
 * A page with several openings has an array, whose entries differ in `name`.
 */
export const openings: Openings = {
  'html/index_vip': { title: '会员' },
  'html/vip/vip_filter': {},
  'html/vip/add': { title: '新建会员' },
  'html/vip/choose_sms_template': [
    { name: 'message', title: '话术模版', params: contact('sms') },
    { name: 'call', title: '话术模版', params: contact('phone') },
  ],
  'html/vip/choose_sms_history': { title: '历史记录', params: { type: 'sms', dateType: '3' } },
  'html/vip/choose_sms_add': { title: '新建个人模版', params: { footer_file: 'html/templates/foot_commit_btn' } },
};
