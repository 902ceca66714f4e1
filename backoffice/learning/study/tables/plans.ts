import { managerRole } from '../../../clerks/tables/people';
import { tables } from '../../../server/database';

/** A group of materials: a learning task, or a stage of a growth path. */
export interface Course {
  id: string;
  name: string;
  materialIds: string[];
}

interface LearningTask extends Course {
  /** The types of users who have to do the task. */
  userTypes: string[];
}

export interface GrowthPath {
  id: string;
  name: string;
  /** The stages have to be passed in this order. */
  stages: Course[];
  /** The users whose own plan this path is. All other users may follow it too. */
  userIds: string[];
}

declare module '../../../server/database' {
  interface Database {
    learningTasks: LearningTask[];
    growthPaths: GrowthPath[];
  }
}

tables({
  learningTasks: () => [
    { id: '5501', name: '秋冬面料速成', materialIds: ['5401', '5402', '5403'], userTypes: ['2'] },
    { id: '5502', name: '会员日接待准备', materialIds: ['5421', '5422', '5411'], userTypes: ['2'] },
    { id: '5503', name: '门店安全复训', materialIds: ['5471', '5472', '5475'], userTypes: ['0', '1', '2', '3'] },
  ],

  growthPaths(db) {
    const staff = db.users.filter(({ type }) => type === '2');
    const isManager = ({ roleIds }: (typeof staff)[number]) => roleIds.includes(managerRole);
    const ids = (users: typeof staff) => users.map(({ id }) => id);
    return [
      {
        id: '5102',
        name: '金牌导购之路',
        userIds: ids(staff.filter((user) => !isManager(user))),
        stages: [
          { id: '5601', name: '入门：认识面料', materialIds: ['5401', '5402', '5405'] },
          { id: '5602', name: '进阶：接待与连带', materialIds: ['5411', '5412', '5413'] },
          { id: '5603', name: '高手：经营老客', materialIds: ['5421', '5422', '5423'] },
          { id: '5604', name: '金牌：陈列与带教', materialIds: ['5431', '5432', '5433'] },
        ],
      },
      {
        id: '5103',
        name: '新员工三十天',
        userIds: [],
        stages: [
          { id: '5611', name: '第一周：熟悉门店', materialIds: ['5451', '5452', '5453'] },
          { id: '5612', name: '第二周：收银上手', materialIds: ['5441', '5442'] },
          { id: '5613', name: '第三周：独立接待', materialIds: ['5411', '5414'] },
        ],
      },
      {
        id: '5104',
        name: '店长储备计划',
        userIds: ids(staff.filter(isManager)),
        stages: [
          { id: '5621', name: '库存管理', materialIds: ['5461', '5462', '5463'] },
          { id: '5622', name: '安全与应急', materialIds: ['5471', '5472'] },
        ],
      },
    ];
  },
});
