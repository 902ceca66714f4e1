import { tables } from '../../server/database';

export interface MenuGroup {
  id: string;
  name: string;
  /** The group in which this one is a folder; "-1" for a group that isn't a folder. */
  parentId: string;
  userType: string;
}

/** A menu for all users of a type, or only for the store managers among them. */
export interface Menu {
  code: string;
  groupId: string;
  userType: string;
  managersOnly: boolean;
}

declare module '../../server/database' {
  interface Database {
    menuGroups: MenuGroup[];
    menus: Menu[];
  }
}

/**
 * The menus for each user type and group, by the last four digits of their codes. "会员/会员分析" is a folder in the group above
 * it. A star marks menus that only store managers see. An edition leaves out codes that it doesn't know. 4012 is missing because
 * it is 4004 under another code, and users would see the same tile twice.
 */
const granted: Record<string, Record<string, string>> = {
  // Stores
  '2': {
    收银订单: '0006 0107 0020 0041 0042 0043 0056 0019 0048 0052',
    会员: '0032 0044 0082 0014 0060 0106 0093 0086 0047',
    '会员/会员服务': '0030 *0029 0081 0011 0090',
    '会员/会员分析': '0037 0038 0024 0095 0071',
    '会员/储值与分销': '0080 0075',
    货品: '0003 0004 0007 0022 0005 0010 0054',
    '货品/货品分析': '0021 0023 0045 0066 0058',
    店务: '0008 0009 0033 0049 0028 0061 0097 0098',
    '店务/店长事务': '*0013 *0027 *0018 *0050 *0051 *0053 *0016 *0059 *0085 *0101 *0102 *0103',
    '店务/巡店': '0089 0069 0073 0074 *0067',
    业绩: '0031 0026 0046 0105 0070 *0092 *0104 *0094',
    学习: '0017 0062 0063 0100 0001 0002 0055 0057 0099 0084 0091',
    社区: '0034 0035 0036 0012 0083 0068 0076 0065 0064 0108',
    合作系统: '0077 0078 0079 0118 0114 0087 0088 0096',
  },
  // Branches
  '1': {
    巡店: '4003 4013 4004 4014 4015 4008',
    店务: '4022 4028 4007',
    分析: '4009 4010 4011 4029',
    学习: '4006 4005 4027 4026 4021 4025',
    社区: '4001 4002 4016 4020 4030',
    合作系统: '4031 4032 4023 4024',
  },
  // Head office
  '0': {
    巡店: '2043 2048 2044 2049 2050 2041',
    日常巡查: '2007 2008 2034',
    店务: '2059 2066 2067 2005 2065',
    '店务/考勤': '2040 2027 2028 2029 2030 2032 2033',
    会员: '2036 2046 2070 2056 2071',
    分析: '2045 2047',
    学习: '2006 2039 2038 2069 2001 2002 2031 2035 2068 2058 2062',
    社区: '2003 2037 2042 2051 2057 2072',
    合作系统: '2074 2073 2060 2061',
  },
};

tables({
  menuGroups() {
    const groups: MenuGroup[] = [];
    for (const [userType, names] of Object.entries(granted)) {
      for (const path of Object.keys(names)) {
        const [top, folder] = path.split('/');
        const parent = folder && groups.find((group) => group.userType === userType && group.name === top);
        groups.push({ id: String(801 + groups.length), name: folder ?? top!, parentId: parent ? parent.id : '-1', userType });
      }
    }
    return groups;
  },

  menus: (db) =>
    Object.entries(granted)
      .flatMap(([userType, groups]) => Object.values(groups).map((codes) => ({ userType, codes })))
      .flatMap(({ userType, codes }, at) =>
        codes.split(' ').map((code) => ({
          code: `C1CC${code.slice(-4)}`,
          groupId: db.menuGroups[at]!.id,
          userType,
          managersOnly: code.startsWith('*'),
        })),
      ),
});
