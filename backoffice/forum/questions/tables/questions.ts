import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';
import { sketches } from '../sketches';

/** A topic for questions. Its moderators answer the questions, pin them and move them to other boards. */
interface QaBoard {
  id: string;
  name: string;
  moderatorIds: string[];
}

export interface QaFile {
  url: string;
  /** "0" photo, "1" video. */
  attach_type: string;
  order_index: number;
}

interface Entry {
  id: string;
  userId: string;
  text: string;
  files: QaFile[];
  createdAt: string;
}

export interface QaQuestion extends Entry {
  boardId: string;
  pinned: boolean;
  /** HTML that head office has written. */
  body?: string;
}

export interface QaAnswer extends Entry {
  questionId: string;
  accepted: boolean;
  /** True when the user who asked has read the answer. */
  read: boolean;
}

declare module '../../../server/database' {
  interface Database {
    qaBoards: QaBoard[];
    /** The oldest question comes first, and so does the oldest answer. */
    qaQuestions: QaQuestion[];
    qaAnswers: QaAnswer[];
  }
}

const [clerk, manager, supervisor, office] = ['3001', '3002', '3003', '3004'] as const;
const moderators: Record<string, string[]> = {
  商品知识: [manager, office],
  陈列搭配: [supervisor],
  会员服务: [manager, supervisor],
  收银系统: [office],
  门店运营: [supervisor],
  薪酬假期: [office],
};

const guide = `<p>换季前请各店按下表整理货品，有不清楚的在这里提问。</p>
<table><tr><th>品类</th><th>撤场</th><th>处理</th></tr><tr><td>夏装</td><td>本周五</td><td>退回总仓</td></tr><tr><td>配饰</td><td>下周三</td><td>留店销售</td></tr></table>
<p><img src="/UploadFiles/DepotDisplay/Original/qa-guide.svg"></p>`;

const clerksOf = (db: Database) => db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);

/** This many files for a question or an answer. The third one is a video. */
const filesOf = (id: string, count: number): QaFile[] =>
  Array.from({ length: count }, (_, order_index) =>
    order_index === 2
      ? { url: `Attachment/qa-${id}.mp4`, attach_type: '1', order_index }
      : { url: `DepotDisplay/Original/qa-${id}-${order_index}.svg`, attach_type: '0', order_index },
  );

/** The demo questions, in turn from each board, so that the newest ones belong to different boards. */
const asked = Object.entries(sketches)
  .flatMap(([name, questions], board) => questions.map(([text, ...answers], at) => ({ board, name, at, text, answers })))
  .sort((a, b) => b.at - a.at || a.board - b.board);

tables({
  qaBoards: () =>
    Object.keys(sketches).map((name, at) => ({ id: String(at + 1), name, moderatorIds: moderators[name] ?? [office] })),

  qaQuestions(db) {
    const chance = random('questions');
    const clerks = clerksOf(db);
    const questions = asked.map(({ board, at, text }, place): QaQuestion => {
      const id = String(7401 + place);
      return {
        id,
        boardId: String(board + 1),
        // The demo clerk has asked some of the questions.
        userId: at % 4 === board % 4 ? clerk : chance.pick(clerks.slice(2)).id,
        text,
        files: filesOf(id, [0, 2, 0, 1, 0, 4][place % 6]!),
        createdAt: `${day(Math.floor((place - asked.length) / 2))} ${chance.between(10, 19)}:${chance.between(10, 59)}:00`,
        pinned: false,
      };
    });
    const pinned = { id: '7400', boardId: '5', userId: office, text: '换季货品怎么整理？先看这里', body: guide, files: [] };
    return [{ ...pinned, createdAt: `${day(-40)} 09:00:00`, pinned: true }, ...questions.sort(byTime)];
  },

  qaAnswers(db) {
    const chance = random('answers');
    const clerks = clerksOf(db);
    const answers = asked.flatMap(({ text, answers: texts }) => {
      const question = db.qaQuestions.find((one) => one.text === text)!;
      const board = db.qaBoards.find(({ id }) => id === question.boardId)!;
      const others = [...board.moderatorIds, ...clerks.map(({ id }) => id)].filter((id) => id !== question.userId);
      return texts.map((answer, nth): QaAnswer => {
        const id = `${question.id}${nth + 1}`;
        return {
          id,
          questionId: question.id,
          // Some questions have answers of colleagues, but still wait for their moderator.
          userId: nth === 0 && Number(question.id) % 3 ? others[0]! : others[chance.between(2, others.length - 1)]!,
          text: answer,
          files: filesOf(id, nth === 1 ? 2 : 0),
          createdAt: `${question.createdAt.slice(0, 10)} ${20 + Math.floor(nth / 2)}:${chance.between(10, 59)}:00`,
          accepted: nth === 0 && Number(question.id) % 2 === 0,
          read: question.createdAt < day(-8),
        };
      });
    });
    return answers.sort(byTime);
  },
});

function byTime(a: Entry, b: Entry): number {
  return a.createdAt.localeCompare(b.createdAt) || a.id.localeCompare(b.id);
}
