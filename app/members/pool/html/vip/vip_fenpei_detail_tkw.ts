import { changePage } from 'core';
import { text } from 'kit';
import type { conditions } from '../../_conditions';

/** This edition has no followed members and no plans, so it doesn't offer these conditions. */
const missing = ['我关注的会员', ...['返单计划', '感动计划'].flatMap((plan) => [`${plan}会员(未审核)`, `${plan}会员(未总结)`])];

changePage<typeof conditions>({ checkQueryFilter: (condition) => !missing.includes(text(condition, 'ITEM_VALUE')) });
