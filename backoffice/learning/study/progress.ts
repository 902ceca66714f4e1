import type { User } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Material } from './tables/materials';
import type { Course, GrowthPath } from './tables/plans';

/** Where a material is studied: the same one may belong to a task, the park and a growth path. */
export interface Place {
  /** "0" learning task, "1" learning park, "2" growth path. */
  kind: string;
  groupId: string;
}

export const materialsOf = (db: Database, { materialIds }: Course): Material[] =>
  materialIds.flatMap((id) => byId(db.materials, id) ?? []);

/** A user's records of a material, the oldest first. The learning park is one place, whichever way led there. */
export const recordsOf = (db: Database, userId: string, materialId: string, { kind, groupId }: Place) =>
  db.studyRecords.filter(
    (one) =>
      one.userId === userId && one.materialId === materialId && one.kind === kind && (kind === '1' || one.groupId === groupId),
  );

export const isDone = (db: Database, userId: string, materialId: string, place: Place): boolean =>
  recordsOf(db, userId, materialId, place).some((record) => record.isDone);

/** The learning tasks that a user has. */
export const tasksOf = (db: Database, { type }: User) => db.learningTasks.filter(({ userTypes }) => userTypes.includes(type));

/** Materials of learning tasks that the user hasn't finished. */
export const pendingTasks = (db: Database, user: User): number =>
  tasksOf(db, user).flatMap(({ id: groupId, materialIds }) =>
    materialIds.filter((id) => !isDone(db, user.id, id, { kind: '0', groupId })),
  ).length;

/** The stages of a path with "1" for those passed, "0" for the one in progress and "2" for those still locked. */
export function stagesOf(db: Database, userId: string, path: GrowthPath) {
  let isOpen = true;
  return path.stages.map((stage) => {
    const isPassed = stage.materialIds.every((id) => isDone(db, userId, id, { kind: '2', groupId: stage.id }));
    const state = !isOpen ? '2' : isPassed ? '1' : '0';
    isOpen &&= isPassed;
    return { ...stage, state };
  });
}

/** The materials of a path that are still new to the user. */
export const unreadOf = (db: Database, userId: string, { id, stages }: GrowthPath): string[] => {
  const read = db.growthReads.filter((one) => one.userId === userId && one.pathId === id).map(({ materialId }) => materialId);
  return stages.flatMap(({ materialIds }) => materialIds).filter((materialId) => !read.includes(materialId));
};
