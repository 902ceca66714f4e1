/*
 * Lists how the tour opens the feedback pages, with variants for the two roles or, in the editor,
 * for its two purposes.
 */
import type { Openings } from '../../../tools/tour';

/**
 * An event name other than `onAddFeedback` puts the editor into reply mode, where
 * `feedback_username` fills the placeholder.
 */
const reply = { rightBtnText: '提交', eventName: 'onAddAnswer', feedback_username: '林静怡' };

export const openings: Openings = {
  'html/green_channel/index': [
    { name: 'clerk', title: '绿色通道', edition: 'tkw' },
    { name: 'office', title: '绿色通道', edition: 'tkw', user: 'office' },
  ],
  'html/green_channel/add': [
    { name: 'feedback', title: '添加反馈', edition: 'tkw', params: { rightBtnText: '提交', eventName: 'onAddFeedback' } },
    { name: 'reply', title: '回复', edition: 'tkw', user: 'office', params: reply },
  ],
  'html/green_channel/massage_list': [
    { name: 'clerk', title: '我的消息', edition: 'tkw', params: { admin: false } },
    { name: 'office', title: '我的消息', edition: 'tkw', user: 'office' },
  ],
  'html/green_channel/wait_answer_list': { title: '待回复的反馈', edition: 'tkw', user: 'office' },
};
