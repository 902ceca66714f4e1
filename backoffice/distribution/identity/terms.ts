/*
 * Builds the Chinese terms for one role as an HTML fragment. The percentages are read from the
 * shared rates, so the text follows a changed rate, while the settlement and conduct paragraphs
 * are the same for each role.
 */
import { rates } from '../earnings/rates';
import type { Role } from './tables/identities';

const earns: Record<Role, string> = {
  FC: `您为顾客提供服务并促成的销售，按实销金额的${rates.service}%计服务佣金；由您维护的顾客消费，另计${rates.flow}%流量佣金。`,
  FD: `由您维护的顾客在任一分销商处消费，按实销金额的${rates.flow}%计流量佣金。`,
  FCP: `由您推荐的FC每获得一笔佣金，您另得其服务佣金和流量佣金的${rates.partner}%。`,
  SMB: `由您推荐的FC促成的销售，按实销金额的${rates.smb}%计佣金。`,
};

/** The terms to which a user agrees when applying for a role. */
export const termsOf = (role: Role) => ({
  title: `${role}合作条款`,
  body: [
    '<h3>一、佣金</h3>',
    `<p>${earns[role]}</p>`,
    '<h3>二、结算</h3>',
    '<p>佣金在销售满7天后可以提现。顾客退货或换货时，相应佣金同时扣回。</p>',
    '<h3>三、行为规范</h3>',
    '<ul><li>如实介绍商品，按吊牌价和店铺活动销售；</li><li>不得向顾客另收任何费用；</li><li>妥善保管顾客资料。</li></ul>',
    '<p>违反以上约定的，公司有权冻结身份。冻结期间不产生新的佣金，也不能提现。</p>',
  ].join(''),
});
