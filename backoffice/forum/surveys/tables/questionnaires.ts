/*
 * Defines questionnaires with their questions, options and answers, and fills both tables with
 * demo data. Short sketches are expanded into full records, whose dates are counted from the
 * current day, so that some questionnaires are running and others have ended whenever the demo
 * starts. The answers are then derived from the finished questionnaires, because they need the
 * generated ids of items and options. Choices follow from a user's place in the user list, not
 * from chance.
 */
import { sceneOf } from '../../../files/pictures/places';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';

interface SurveyOption {
  id: string;
  text: string;
  /** Stored path, or "". */
  picture: string;
  /** A user who chooses this option may add a text. */
  takesText: boolean;
}

export interface SurveyItem {
  id: string;
  /** "0" single choice, "1" multiple choice, "2" free text; "3" single and "4" multiple choice of pictures. */
  kind: string;
  text: string;
  /** A question for a free text has one option, whose id the answer names. */
  options: SurveyOption[];
}

export interface Questionnaire {
  id: string;
  title: string;
  cover: string;
  /**
   * First and last day, both included. They are compared as texts with the current day.
   */
  begin: string;
  end: string;
  items: SurveyItem[];
}

/** One record for each chosen option, or for a free text. */
interface SurveyAnswer {
  questionnaireId: string;
  userId: string;
  itemId: string;
  optionId: string;
  text: string;
}

/**
 * Merges the two tables into the shared database type, so that other modules can read them with
 * their types.
 */
declare module '../../../server/database' {
  interface Database {
    /** The newest questionnaire comes first. */
    questionnaires: Questionnaire[];
    surveyAnswers: SurveyAnswer[];
  }
}

const other = '其他';
/**
 * Everything after the second element is an option; a question for a free text has none here.
 */
type Sketch = [kind: string, text: string, ...options: string[]];

/**
 * Begin and end are numbers of days from today: -2 and 12 mean that it began two days ago and runs
 * for twelve more. Keep the latest begin at the top, since the table takes over this order.
 */
const sketches: [title: string, begin: number, end: number, items: Sketch[]][] = [
  [
    '门店用餐和休息情况调研',
    -2,
    12,
    [
      ['0', '您平时在哪里用餐？', '商场员工餐厅', '自己带饭', '点外卖', other],
      ['1', '休息区还缺什么？可以多选', '微波炉', '冰箱', '储物柜', '沙发', other],
      ['2', '对休息时间的安排，您有什么建议？'],
    ],
  ],
  [
    '春季橱窗方案，您选哪一个？',
    -5,
    9,
    [
      ['3', '哪一款橱窗最吸引您？', '花园', '海边', '城市', '书店'],
      ['4', '哪些道具您的店里放得下？可以多选', '挂杆', '中岛桌', '配饰架', '入口展台'],
      ['2', '说说您的理由'],
    ],
  ],
  [
    '新版工服试穿反馈',
    -9,
    5,
    [
      ['0', '尺码合适吗？', '合适', '偏大', '偏小'],
      ['1', '您喜欢哪些地方？可以多选', '颜色', '面料', '版型', '口袋', other],
      ['2', '哪些地方需要改进？'],
    ],
  ],
  [
    '冬季培训课程满意度',
    -40,
    -12,
    [
      ['0', '课程的难度如何？', '太难', '正好', '太简单'],
      ['2', '接下来您想学什么？'],
    ],
  ],
  [
    '双十二活动复盘',
    -60,
    -30,
    [
      ['1', '哪些环节最忙？可以多选', '接待', '收银', '补货', '包装'],
      ['0', '人手够吗？', '够', '不够'],
    ],
  ],
];

/** The questionnaires that the demo users have filled in: one is still running, one has ended. */
const answered = [2, 3];
const opinions = ['挺好的，继续保持', '想学色彩搭配', '腰身可以再收一点'];

tables({
  questionnaires: () =>
    sketches.map(([title, begin, end, items], at) => {
      // Ids grow from their parent's: the third questionnaire is 7603, its second item 76032 and
      // that item's first option 760321. Moving a sketch, question or option therefore changes
      // ids.
      const id = String(7601 + at);
      return {
        id,
        title,
        cover: `DepotDisplay/Original/survey-${id}-${sceneOf(title)}.svg`,
        begin: day(begin),
        end: day(end),
        items: items.map(([kind, text, ...options], place) => {
          const itemId = `${id}${place + 1}`;
          return {
            id: itemId,
            kind,
            text,
            options: (options.length ? options : ['']).map((name, nth) => ({
              id: `${itemId}${nth + 1}`,
              text: name,
              picture: ['3', '4'].includes(kind)
                ? `DepotDisplay/Original/survey-${itemId}-${nth}-${sceneOf(name) || sceneOf(text)}.svg`
                : '',
              takesText: name === other,
            })),
          };
        }),
      };
    }),

  surveyAnswers: (db) =>
    answered.flatMap((at) => {
      const { id: questionnaireId, items } = db.questionnaires[at]!;
      return db.users.flatMap(({ id: userId }, nth) =>
        items.flatMap(({ id: itemId, kind, options }) => {
          // With several choices allowed, a user at an even place takes options 0, 2 and 4, one at
          // an odd place 1 and 3. Otherwise the place picks a single option: user 4 gets index 1
          // of three, as 4 % 3 is 1. A free text has one option, so the index is 0.
          const chosen = kind === '1' ? options.filter((_, place) => (place + nth) % 2 === 0) : [options[nth % options.length]!];
          // Only a free text or an option that takes a text gets one; other choices store an empty
          // text.
          const textOf = (takesText: boolean) => (kind === '2' ? opinions[nth % opinions.length]! : takesText ? '袖子长度' : '');
          return chosen.map(({ id: optionId, takesText }) => ({
            questionnaireId,
            userId,
            itemId,
            optionId,
            text: textOf(takesText),
          }));
        }),
      );
    }),
});
