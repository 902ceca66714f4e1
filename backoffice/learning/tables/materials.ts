/*
 * Fills the material groups and their materials from one list of titles, pinning the first title
 * of each group.
 */
import { tables } from '../../server/database';

export interface MaterialGroup {
  id: string;
  name: string;
}

/** Something that staff study. */
export interface Material {
  id: string;
  groupId: string;
  title: string;
  pinned: boolean;
}

declare module '../../server/database' {
  interface Database {
    materialGroups: MaterialGroup[];
    materials: Material[];
  }
}

const titles = {
  面料知识: ['羊绒的辨别与保养', '真丝的洗护', '羽绒的充绒量与蓬松度'],
  销售技巧: ['迎宾的前三十秒', '试衣间里的连带推荐', '老客回访怎么开口'],
};

tables({
  materialGroups: () => Object.keys(titles).map((name, at) => ({ id: String(5301 + at), name })),

  // Each group has ten ids: the third title of the second group gets 5401 + 1 * 10 + 2 = 5413. An
  // eleventh title would repeat the next group's first id.
  materials: (db) =>
    Object.values(titles).flatMap((ofGroup, at) =>
      ofGroup.map((title, nth) => ({
        id: String(5401 + at * 10 + nth),
        groupId: db.materialGroups[at].id,
        title,
        pinned: nth === 0,
      })),
    ),
});
