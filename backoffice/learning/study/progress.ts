import type { User } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Material } from './tables/materials';
import type { Course, GrowthPath } from './tables/plans';

/** Where a user studies a material. The same material can belong to a task, the learning park and a growth path. */
export interface Place {
  /** "0" learning task, "1" learning park, "2" growth path. */
  kind: string;
  groupId: string;
}

export const materialsOf = (db: Database, { materialIds }: Course): Material[] =>
  materialIds.flatMap((id) => byId(db.materials, id) ?? []);

/** A user's records of a material in one place, the oldest first. In the learning park the group doesn't matter. */
export const recordsOf = (db: Database, userId: string, materialId: string, { kind, groupId }: Place) =>
  db.studyRecords.filter(
    (one) =>
      one.userId === userId && one.materialId === materialId && one.kind === kind && (kind === '1' || one.groupId === groupId),
  );

export const isDone = (db: Database, userId: string, materialId: string, place: Place): boolean =>
  recordsOf(db, userId, materialId, place).some((record) => record.isDone);

/** The learning tasks for users of this type. */
export const tasksOf = (db: Database, { type }: User) => db.learningTasks.filter(({ userTypes }) => userTypes.includes(type));

/** How many materials of the learning tasks the user hasn't finished. */
export const pendingTasks = (db: Database, user: User): number =>
  tasksOf(db, user).flatMap(({ id: groupId, materialIds }) =>
    materialIds.filter((id) => !isDone(db, user.id, id, { kind: '0', groupId })),
  ).length;

/** The stages of a path with their state: "1" passed, "0" in progress, "2" still locked. */
export function stagesOf(db: Database, userId: string, path: GrowthPath) {
  let isOpen = true;
  return path.stages.map((stage) => {
    const isPassed = stage.materialIds.every((id) => isDone(db, userId, id, { kind: '2', groupId: stage.id }));
    const state = !isOpen ? '2' : isPassed ? '1' : '0';
    isOpen &&= isPassed;
    return { ...stage, state };
  });
}

/** The materials of a path that the user hasn't opened yet. */
export const unreadOf = (db: Database, userId: string, { id, stages }: GrowthPath): string[] => {
  const read = db.growthReads.filter((one) => one.userId === userId && one.pathId === id).map(({ materialId }) => materialId);
  return stages.flatMap(({ materialIds }) => materialIds).filter((materialId) => !read.includes(materialId));
};
