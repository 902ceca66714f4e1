/*
 * Tells the tour how to open the study, growth path and company notice pages. Under a page's path
 * stands one opening, or an array of them in which the further variants carry a name. Params are
 * fixed values or a function of the records, so that ids such as a record's or a question's are
 * looked up and not written down. Those functions search for one clerk's data and throw when
 * nothing fits, so the records must hold a match for each such opening.
 */
import type { Openings, Records } from '../../../tools/tour';

const clerkId = '3001';
/** The parameters for the pages of an answer record that the clerk has submitted. */
function answered(db: Records) {
  // Takes the clerk's first record with kind '0' and a falsy isDone. Without one, the next line
  // throws when it reads the id.
  const record = db.studyRecords.find(({ userId, kind, isDone }) => userId === clerkId && kind === '0' && !isDone)!;
  return { answerId: record.id, record_id: record.id, info_id: record.materialId, learn_type: 0, group_id: record.groupId };
}
const exam = (state: 'open' | 'finished') => (db: Records) => {
  const sent = db.examSendings.filter(({ userId }) => userId === clerkId);
  // A sending is finished once submittedAt is set. For 'open' the comparison wants
  // Boolean(submittedAt) to be false, and recordState becomes '1' instead of '0'.
  const { examId, id } = sent.find(({ submittedAt }) => Boolean(submittedAt) === (state === 'finished'))!;
  return { schemeId: examId, sendId: id, recordState: state === 'finished' ? '0' : '1' };
};
/**
 * Openings spread this and override keys after the spread: 'secret' gets info_id '5404' but keeps
 * group '5301'.
 */
const material = { info_id: '5402', learn_type: '1', group_id: '5301', group_name: '面料知识', state: '0', max_rate: '' };
const groups = ['MiraBrelService.background.questions.QueryClerkClassesService'];

export const openings: Openings = {
  'html/growth_path/info': { title: '成长路径', params: { path_id: '5102', rightBtnText: '更多' } },
  'html/growth_path/group_detail': [
    { title: '进阶：接待与连带', params: { path_id: '5102', group_id: '5602', group_type: 2, my_path: 0 } },
    { name: 'park', title: '面料知识', params: { group_id: '5301', group_type: 1 } },
  ],
  'html/growth_path/more_path': { title: '更多方案' },
  'html/study/online_test': [
    { title: '线上测试' },
    {
      name: 'all',
      title: '线上测试',
      run: () => {
        // The value must be set before the event, because dispatchEvent runs its listeners before
        // it returns.
        core.VekApiUI._d_chooseDateType = '-2';
        document.dispatchEvent(new Event('choice'));
      },
    },
  ],
  'html/study/online_answer': [
    { title: '线上答题', params: exam('open') },
    { name: 'review', title: '线上答题', params: exam('finished') },
  ],
  'html/study/online_success': {
    params: { data: { score: 85, rewardGold: 10, content: '成绩不错，继续加油！', imgUrl: '' } },
  },
  'html/study/info_list': { title: '学习乐园' },
  'html/study/info_info_list': { title: '面料知识', params: { task_id: '5301' }, keep: groups },
  'html/study/task_info_details': [
    { title: '知识详情', params: material },
    { name: 'secret', title: '知识详情', params: { ...material, info_id: '5404', is_set_top: 1 } },
    { name: 'files', title: '知识详情', params: { ...material, info_id: '5401', is_set_top: 1 } },
  ],
  'html/study/task_list': { title: '学习任务' },
  'html/study/task_info_list': { title: '秋冬面料速成', params: { task_id: '5501' } },
  'html/study/task_list_detail': { title: '知识详情', params: (db) => ({ ...answered(db), state: '2', max_rate: '' }) },
  'html/study/task_answer_question': [
    { title: '开始答题', params: { ...material, record_id: '', answer_time: '5' } },
    { name: 'last', title: '开始答题', params: answered, taps: ['下一题', '下一题'] },
  ],
  'html/study/warning_pop': [
    { params: { eventName: 'task_pass', point: 100, sum: 3, wrong: 0, remind: '恭喜您获得10个金币' } },
    { name: 'failed', params: { eventName: 'task_fail', point: 33.33, sum: 3, wrong: 2 } },
  ],
  'html/study/task_answer_select': { title: '查看结果', params: answered },
  'html/study/task_answer_history': {
    title: '明细',
    // Goes through answered, so that the question belongs to the material of the same record. A
    // material without questions would throw at question.id.
    params(db) {
      const { answerId, info_id } = answered(db);
      const [question] = db.materials.find(({ id }) => id === info_id)!.questions;
      return { answerId, learn_type: 0, questions_id: question.id, questions_type: question.type };
    },
  },
  'html/study/task_answer_sheet': { title: '答题卡', params: answered },
  'html/companyNotice/answer_question': { title: '开始答题', params: { new_id: '6203' } },
  'html/companyNotice/warning_pop': {
    params: { eventName: 'task_fail', total_score: 40, score: 30, sum: 4, right: 3, wrong: 1 },
  },
};
