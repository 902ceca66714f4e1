import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { random } from '../../../server/random';
import { type Answers, type Question, rightOptions, scoreOf } from '../questions';

/** A user's answers to the questions of a material, and the progress with it. */
export interface StudyRecord {
  id: string;
  userId: string;
  materialId: string;
  /** "0" learning task, "1" learning park, "2" growth path. */
  kind: string;
  /** The id of the task, the park's group or the path's stage; "" when the material was opened from a message. */
  groupId: string;
  answers: Answers;
  isSubmitted: boolean;
  /** The best accuracy that the user has reached with this record, in percent. */
  accuracy: number;
  isDone: boolean;
  /** The gold that the record has brought the user. */
  gold?: number;
  at: string;
}

/** One record for every minute in which a user had a material open. */
interface StudyMinute {
  userId: string;
  materialId: string;
  at: string;
}

declare module '../../../server/database' {
  interface Database {
    /** The oldest record comes first. */
    studyRecords: StudyRecord[];
    studyMinutes: StudyMinute[];
    /** The materials that a user has opened on a growth path. */
    growthReads: { userId: string; pathId: string; materialId: string }[];
  }
}

const wrongAnswer = (question: Question) =>
  question.options
    .filter(({ isRight }) => !isRight)
    .map(({ id }) => id)
    .slice(0, 1);

/** Demo records of a user: the materials in `done` are finished, those in `tried` aren't. */
function study(db: Database, userId: string, kind: string, groupId: string, done: string[], tried: string[]): StudyRecord[] {
  return [...done, ...tried].map((materialId, at) => {
    const { questions } = byId(db.materials, materialId)!;
    const isDone = at < done.length;
    const answers = Object.fromEntries(
      questions.map((question, nth) => [question.id, isDone || nth === 0 ? rightOptions(question) : wrongAnswer(question)]),
    );
    return {
      id: '',
      userId,
      materialId,
      kind,
      groupId,
      answers,
      isSubmitted: true,
      accuracy: scoreOf(questions, answers).accuracy,
      isDone,
      at: `${day(-9 + at)} 13:20:00`,
    };
  });
}

tables({
  studyRecords(db) {
    const chance = random('study');
    const records = db.users
      .filter(({ type }) => type === '2')
      .flatMap(({ id }) => {
        // The demo clerk has finished some materials of every kind, and is in the middle of others.
        const isFirst = id === '3001';
        const path = db.growthPaths.find(({ userIds }) => userIds.includes(id))!;
        const passed = isFirst ? 1 : chance.between(0, path.stages.length);
        const stages = path.stages.slice(0, passed).flatMap((stage) => study(db, id, '2', stage.id, stage.materialIds, []));
        const next = path.stages[passed];
        const [first, second] = next?.materialIds ?? [];
        const [task] = db.learningTasks;
        const [learnt, begun] = task!.materialIds;
        return [
          ...stages,
          ...(next ? study(db, id, '2', next.id, [first!], isFirst ? [second!] : []) : []),
          ...(isFirst || chance.chance(0.6) ? study(db, id, '0', task!.id, [learnt!], [begun!]) : []),
          ...(isFirst || chance.chance(0.4) ? study(db, id, '1', '5301', ['5401'], ['5403']) : []),
        ];
      });
    return records.map((record, at) => ({ ...record, id: String(570001 + at) }));
  },

  studyMinutes: () => [],

  growthReads: (db) =>
    db.studyRecords.flatMap(({ userId, kind, groupId, materialId }) => {
      const path = kind === '2' && db.growthPaths.find(({ stages }) => stages.some(({ id }) => id === groupId));
      return path ? { userId, pathId: path.id, materialId } : [];
    }),
});
