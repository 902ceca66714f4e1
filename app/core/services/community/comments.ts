import type { Complete } from '../../runtime/transport';
import type { RequestResult } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';

type Fields = Record<string, any>;
/** Undefined when the fields were wrong, which the user has been shown. */
type Answer = Promise<RequestResult | undefined>;

const author = () => {
  const { USERID, USERNAME, USERPHOTO } = VekApi.getLoginUser();
  return { comment_user_id: USERID, comment_user_name: USERNAME, comment_user_img: USERPHOTO };
};

const isWithin = (value: unknown, least: number, most: number) => {
  const number = Number(value);
  return Number.isInteger(number) && number >= least && number <= most;
};

/**
 * Reading, praising, sharing and commenting on content. `type` tells to what `ref_id` belongs: 0 store activity, 1
 * comment, 2 article, 3 forum post, 4 sales contest, 5 live stream, 6 learning material or answer, 8 feedback.
 */
export const common = {
  /** Keeps the target of the page's comments if `fields` name one, and returns a copy of the kept fields. */
  queryParams(fields?: Fields): Fields {
    if (VekApi.getVal(fields, 'ref_id', '1')) VekApi.data('_common_queryparams_', { ...fields });
    return { ...VekApi.data('_common_queryparams_') };
  },

  checkType(value: unknown, name = 'type'): boolean {
    const isKnown = isWithin(value, 0, 8);
    if (!isKnown) VekApiUI.error(`${name}类型值不在[0,1,2,3,4,5,6,7,8]范围内`, { value, success: false });
    return isKnown;
  },

  /** Records what the user did. `log_type`: -1 delete, 0 read, 1 praise, 2 share, 3 comment, 4 buy. */
  async addLog(fields: Fields, callback?: Complete): Answer {
    const { USERID, USERNAME } = VekApi.getLoginUser();
    const log = VekApi.extend({ user_id: USERID, user_name: USERNAME, log_type: '', source: '0', type: '', ref_id: '' }, fields);
    if (!isWithin(log.log_type, -1, 6)) {
      void VekApiUI.showToast('日志类型值不在[-1,0,1,2,3,4,5,6]范围内');
      return undefined;
    }
    return common.checkType(log.type) ? VekApi.invoke('MiraBrelService.Common.AddLogService', log, callback) : undefined;
  },

  /** Saves a comment; with `comment_type` "1" a praise, with "2" a share. `attach` is the JSON text of the attached files. */
  async addComment(fields: Fields, callback?: Complete): Answer {
    return send(
      'comment.SaveCommentService',
      {
        ...author(),
        comment_type: '0',
        source: '0',
        type: '',
        content: '',
        attach: '[]',
        reply_comment_id: '',
        is_read: '0',
        ref_id: '',
      },
      fields,
      callback,
    );
  },

  addPraise: (fields: Fields, callback?: Complete): Answer => common.addComment({ ...fields, comment_type: '1' }, callback),
  addShare: (fields: Fields, callback?: Complete): Answer =>
    common.addComment({ ...fields, comment_type: '2', log_type: '2' }, callback),

  async addRead(fields: Fields, callback?: Complete): Answer {
    return isAbout(fields) ? common.addLog({ ...fields, log_type: '0' }, callback) : undefined;
  },

  /** The comments on a target; with `pageIndex` and `pageSize` one page of them. */
  async getComments(fields: Fields, callback?: Complete): Answer {
    return send(
      'comment.QueryCommentListService',
      {
        user_id: VekApi.getLoginUser().USERID,
        comment_type: '0',
        type: '0',
        order: '1',
        beg_date: '',
        end_date: '',
        ref_id: '',
      },
      fields,
      callback,
    );
  },

  /** How often a target was read, praised, shared and commented on. `is_praised` tells whether the user has praised it. */
  async getSummary(fields: Fields, callback?: Complete): Answer {
    const request = VekApi.extend({ user_id: VekApi.getLoginUser().USERID, type: '0', ref_id: '' }, fields);
    return isAbout(request) ? VekApi.invoke('MiraBrelService.Common.QueryCommonSummaryService', request, callback) : undefined;
  },

  /** Records a request that moves money or goods. `state`: -1 before the request is sent, 1 done, 0 failed. */
  addRequestLogService(fields: Fields, callback?: Complete): Promise<RequestResult> {
    const log = {
      user_id: VekApi.getLoginUser().USERID,
      device_id: globalThis.device?.facts.deviceId,
      service_code: '',
      service_sub_code: '',
      state: '1',
      error: '',
      req_data: '',
    };
    return VekApi.invoke('MiraBrelService.Common.AddRequestLogService', VekApi.extend(log, fields), callback);
  },
};

/** Whether the fields name their target. If not, the user is shown an error. */
function isAbout({ type = '', ref_id }: Fields): boolean {
  if (!common.checkType(type)) return false;
  if (!ref_id) VekApiUI.error('参数ref_id不能为空', { success: false });
  return Boolean(ref_id);
}

async function send(service: string, defaults: Fields, fields: Fields, callback?: Complete): Answer {
  const request = VekApi.extend(defaults, fields);
  return isAbout(request) ? VekApi.invoke(`MiraBrelService.common.${service}`, request, callback) : undefined;
}

/** The activities of the stores. */
export const activity = {
  /** The list of activities. `select_type`: 1 running, 2 ended, 3 all. */
  getList(fields: Fields, callback?: Complete): Promise<RequestResult> {
    const { USERID } = VekApi.getLoginUser();
    const query = { depot_id: '', select_type: '1', beg_date: '', end_date: '', pageIndex: 1, pageSize: 15, user_id: USERID };
    return VekApi.invoke('MiraBrelService.activity.QueryActivityListService', VekApi.extend(query, fields), callback);
  },

  addComment: (fields: Fields, callback?: Complete): Answer =>
    common.addComment(VekApi.extend({ type: '0' }, { ...fields, comment_type: '0' }), callback),

  /** Praises an activity with `type` "0", or one of its comments with "1". */
  addPraise: (fields: Fields, callback?: Complete): Answer => common.addComment({ ...fields, comment_type: '1' }, callback),

  addRead: ({ ref_id }: Fields, callback?: Complete): Answer => common.addLog({ ref_id, log_type: '0', type: '0' }, callback),
  addShare: (fields: Fields, callback?: Complete): Answer => common.addLog({ ...fields, log_type: '2', type: '0' }, callback),
};
