/*
 * Groups a member's stored tags by brand company and lists the companies themselves. Two services
 * share tagGroups: one sends a page of the groups, the other the whole array.
 */
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { ofTab } from '../keys';
import { memberOf } from '../member';

/** The member's tags, grouped by brand company. If the call names a company, only the tags of this one. */
function tagGroups(ask: Ask) {
  const { db } = ask;
  const { id } = memberOf(ask);
  const own = db.memberTags.filter(({ memberId }) => memberId === id);
  // An id that matches no company has the same effect as none: all companies are searched.
  const named = byId(db.brandCompanies, ask.text('dict_group_id'));
  return (named ? [named] : db.brandCompanies)
    .map((company) => ({
      company_id: company.id,
      company_name: company.name,
      mList: own.flatMap(({ typeCode, value }) => {
        // Code and company must both match. A tag whose type belongs to another company yields an
        // empty array, which flatMap removes, and companies left without tags are dropped
        // afterwards.
        const type = db.tagTypes.find(({ code, brandCompanyId }) => code === typeCode && brandCompanyId === company.id);
        return type ? { type_code: typeCode, type_name: type.name, option_datavalue: value } : [];
      }),
    }))
    .filter(({ mList }) => mList.length);
}

service('com.kelo.app.service.vip.QeryVipLableListService', { form: 'invoke', keys: ofTab }, (ask) => ask.page(tagGroups(ask)));
service('MiraBrelService.Vip.QueryVipLableService', { form: 'invoke', keys: 'vip_id dict_group_id' }, tagGroups);

service('com.kelo.app.service.tag.GetBrandCompanyService', { form: 'invoke', keys: 'depot_id' }, ({ db }) =>
  db.brandCompanies.map(({ id, name }) => ({ company_id: id, company_name: name })),
);
