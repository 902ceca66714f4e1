/*
 * Shows one problem of a store with its result, and lets the handler report that result. Each time
 * the record is loaded, `showResult` decides from the state, the handler and the kind of message
 * whether the form, the result or neither is visible. The form is opened at the first load that
 * permits it, and its media and receivers are kept in `fields`. `submit` and `chooseReceivers` use
 * these without a check, so they mustn't run before that.
 */
import { $, Dates, definePage, listIn, VekApi, VekApiUI } from 'core';
import { dayOf, draw, form, record, save, text, worded } from 'kit';
import { type MediaBoxes, mediaBoxes } from '../../../shared/mediaBoxes';
import { photosAndVideos } from '../../../shared/media';
import { stateOf } from '../../../shared/records';
import { type People, peopleField } from '../../_people';
import { patrolService, type PatrolQuestion } from '../../_questions';

const { USERID: user_id } = VekApi.getLoginUser();
const { params } = device.page;
const [question_id, question_type, query_type] = ['question_id', 'question_type', 'query_type'].map((name) => text(params, name));

let question: PatrolQuestion;
/** The fields of the form. Once they are drawn, the user's entries stay, even when the question is loaded anew. */
let fields: { media: MediaBoxes; receivers: People } | undefined;

/** The server sends people as records, or only their names. */
const namesOf = (people: unknown) =>
  (listIn(people) ?? []).map((one) => (typeof one === 'string' ? one : text(one, 'user_name'))).join('、');

/**
 * Reads `question`, so `showResult` must store the record before it asks. The user's id is turned
 * into text, because `===` would never match a number with a text.
 */
const isToMend = () =>
  question_type === '0' && text(question, 'state') === '0' && text(question, 'proc_user_id') === String(user_id);

/** A problem of a store, and what was done about it. The handler of the problem reports that here. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record<PatrolQuestion>({
      service: worded(`${patrolService}.QueryPatrolQuestionDetailService`, '获取问题详情失败'),
      query: { question_id, question_type },
      keepsEntries: true,
      fields: (found) => ({
        ...photosAndVideos(text(found, 'img_urls'), text(found, 'video_urls')),
        stateTag: stateOf(found),
        copied: namesOf(VekApi.getVal(found, 'ques_user_list', true)),
        day: dayOf(text(found, 'create_date')),
      }),
      loaded: page.showResult,
    });
  },

  showResult(found: PatrolQuestion) {
    question = found;
    // A message about a problem shows only the problem.
    const isHidden = query_type === '1' && question_type === '0';
    // With query_type "0" and question_type "0", state "0" shows the form to the handler, and
    // state "1" shows the result. With query_type "1" and question_type "0", both stay hidden,
    // even for the handler.
    const canMend = !isHidden && isToMend();
    $('form').toggleClass('dn', !canMend);
    $('.result').toggleClass('dn', isHidden || text(question, 'state') !== '1');
    // The form is opened once: a second call would put the record's text over what the user has
    // typed.
    if (canMend) fields ??= page.openForm();
    draw('.result', 'result', question, () => ({
      ...photosAndVideos(text(question, 'proc_img_urls'), text(question, 'proc_video_url')),
      receivers: namesOf(VekApi.getVal(question, 'proc_user_list', true)),
      day: dayOf(text(question, 'proc_date')),
    }));
  },

  // Starts from what the record already holds of a result. The creator of the problem is the
  // preset receiver.
  openForm() {
    const of = (name: string) => text(question, name);
    form.fill('proc_remark', of('proc_remark'));
    return {
      media: mediaBoxes('#media', { photos: of('proc_img_urls'), videos: of('proc_video_url'), needsPhoto: true }),
      receivers: peopleField('#receivers', {
        title: '选择发送人',
        key: 'send_user',
        isMulti: true,
        department_id: of('department_id'),
        first: [{ user_id: of('create_user_id'), user_name: of('create_user_name') }],
      }),
    };
  },

  chooseReceivers: () => fields!.receivers.choose(),

  clearRemark() {
    form.fill('proc_remark', '');
    VekApiUI.focusInput(form.field('proc_remark'));
  },

  async submit() {
    const { media, receivers } = fields!;
    if (form.isMissing({ proc_remark: '请输入整改描述' }) || media.isMissing()) return;
    // The preset receiver can be tapped away, so the row may be empty.
    if (!receivers.ids()) return void VekApiUI.showToast('请选择发送人');
    const sent = await media.upload();
    if (!sent) return;
    // The creation time goes back in one fixed pattern, or as an empty text if no date can be made
    // of it.
    const reported = Dates.getDate(text(question, 'create_date'));
    // Pairs of name and value, which `Object.fromEntries` turns into fields: ["ch_item_id", "653"]
    // becomes ch_item_id: "653". They go back just as the record has them.
    const same = ['ch_item_id', 'department_id', 'create_user_id', 'proc_user_id'].map((name) => [name, text(question, name)]);
    await save({
      service: `${patrolService}.SavePatrolQuestionRectifyService`,
      params: {
        user_id,
        question_id,
        ...Object.fromEntries(same),
        create_date: reported ? Dates.format(reported, 'yyyy-MM-dd HH:mm:ss') : '',
        proc_remark: form.value('proc_remark'),
        rect_user_id: receivers.ids(),
        proc_img_urls: sent.photos,
        proc_video_url: sent.videos,
      },
      done: '保存成功',
      failed: () => '保存失败',
      close: true,
    });
  },
});
