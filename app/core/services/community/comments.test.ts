/*
 * Checks comments, praise, reads and shares on community content, from the calls in the page to
 * the totals that the back office returns. The second test covers input that is refused before any
 * request is sent.
 */
import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('staff comment on an activity, praise it once and see who did', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  // Starts from empty tables, so that the totals below count only what this test adds.
  Object.assign(phone.backoffice.db, { comments: [], contentLogs: [] });
  const seen = await page.evaluate(async () => {
    const { activity, common } = core.Brel;
    const ref_id = (await activity.getList({ select_type: 3 })).data.data[0].id;
    const target = common.queryParams({ type: '0', ref_id });
    // Neither this change nor the empty `ref_id` in the next call may reach the kept parameters;
    // the call without arguments must still return the activity's id.
    target.ref_id = 'changed';
    common.queryParams({ ref_id: '' });
    const about = common.queryParams();
    await activity.addComment({ ...about, content: '<b>不错</b>' });
    await activity.addPraise({ ...about });
    // The second praise by the same user must fail and leave `praise_num` at 1.
    const again = await activity.addPraise({ ...about });
    await activity.addRead(about);
    await common.addShare(about);
    const comments = (await common.getComments({ ...about, pageIndex: 1, pageSize: 10 }))?.data;
    return { again: again?.success, comments, summary: (await common.getSummary(about))?.data };
  });
  expect(seen.again).toBe(false);
  expect(seen.comments).toMatchObject({ TOTAL: 1, data: [{ content: '<b>不错</b>', comment_user_name: '林静怡' }] });
  expect(seen.summary).toMatchObject({
    comment_num: 1,
    praise_num: 1,
    read_num: 1,
    is_praised: '1',
    share_users: 1,
    read_users: 1,
  });
});

test('a comment, log or claim that says too little is refused once and not sent', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const before = phone.backoffice.requests.length;
  const shown = await page.evaluate(async () => {
    const texts: string[] = [];
    device.dialogs.toast = ({ text }) => void texts.push(text);
    const { common, getGoldreward } = core.Brel;
    await common.addPraise({ type: '0' });
    await common.addComment({ type: '9', ref_id: '1' });
    await common.addLog({ type: '0', log_type: '7' });
    await common.addRead({ type: '-1', ref_id: '1' });
    // This refusal is read from the result. A toast for it as well would add an entry to the list
    // and fail the comparison.
    const { msg } = await getGoldreward({ type: '' });
    return [...texts, msg, common.checkType('')];
  });
  const unknown = 'type类型值不在[0,1,2,3,4,5,6,7,8]范围内';
  expect(shown).toEqual([
    '参数ref_id不能为空',
    unknown,
    '日志类型值不在[-1,0,1,2,3,4,5,6]范围内',
    unknown,
    '参数type不能为空',
    true,
  ]);
  // The count was taken after the page had opened, so any difference would come from the refused
  // calls.
  expect(phone.backoffice.requests).toHaveLength(before);
});
