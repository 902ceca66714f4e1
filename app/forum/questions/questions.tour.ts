/*
 * Lists the openings of the forum's question pages, keyed by page path. A page has one opening or
 * an array of them, and within an array a `name` tells the later ones from the first. Parameters
 * are fixed values, except where a function picks them from the data.
 */
import type { Openings } from '../../../tools/tour';

const add = { rightBtnText: '提交', common_ops: {} };
const boards = ['MiraBrelService.question.QueryQuestionTypeService', 'MiraBrelService.question.QueryIsModeratorService'];
const rightBtnIcon = [
  { val: 'message', icon: 'icon-eb50' },
  { val: 'insert', icon: 'icon-f311' },
];

export const openings: Openings = {
  'html/question_answer/question_answer_list': [
    { title: '问答天地', params: { rightBtnIcon }, keep: boards },
    { name: 'moderator', user: 'manager', title: '问答天地', params: { rightBtnIcon }, keep: boards },
  ],
  'html/popover/question_answer_popover': { params: { eventName: 'questionPopOver' } },
  'html/question_answer/question_answer_info': [
    {
      title: '林静怡的提问',
      params({ qaQuestions, qaAnswers }) {
        // `filter` makes a new array, so the sort below leaves the order of `qaQuestions` alone.
        const own = qaQuestions.filter(({ userId }) => userId === '3001');
        const count = (id: string) => qaAnswers.filter(({ questionId }) => questionId === id).length;
        // Most answers first: counts of 0, 2 and 1 put the question with 2 in front. At least one
        // question by 3001 must exist, or reading `most!.id` throws.
        const [most] = own.sort((a, b) => count(b.id) - count(a.id));
        return { question_id: most!.id, question_user_id: '3001' };
      },
    },
    { name: 'reply', title: '许文博的提问', params: { question_id: '7441' }, taps: ['.list .row-text'] },
    { name: 'guide', user: 'supervisor', title: '许文博的提问', params: { question_id: '7400' } },
  ],
  'html/question_answer/add': [
    { title: '提问', params: { ...add, eventName: 'onAddQuestion' }, keep: boards },
    {
      name: 'writing',
      title: '提问',
      params: { ...add, eventName: 'onAddQuestion' },
      keep: boards,
      run: () => {
        core.$('#content').trigger('focus');
        // Setting a value by script fires no event, hence the `input` by hand.
        core.$('#writing').val('羊毛大衣起球怎么办').trigger('input');
      },
    },
    { name: 'answer', title: '回答', params: { ...add, eventName: 'onAddAnswer', question_id: '7400' } },
  ],
  'html/question_answer/massage_list': { title: '我的消息' },
  'html/question_answer/wait_answer_list': { user: 'manager', title: '待回答的问题' },
};
