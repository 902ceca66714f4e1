import { answer } from '../../runtime/callbacks';
import { userInfo } from '../../runtime/start';
import type { Complete } from '../../runtime/transport';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { tellFailure } from '../../ui/toast';
import { VekApiUI } from '../../ui/VekApiUI';
import { getParameter } from '../page/values';
import { getUserInfo } from './login';
import { recordOf } from '../../runtime/reading';

type Fields = Record<string, any>;
type Result = Promise<RequestResult>;

const refuse = (msg: string, callback?: Complete): RequestResult => {
  const result = { success: false, msg, data: undefined };
  answer(callback, result);
  return result;
};

/** Requests about users. Functions whose callback is a `Complete` don't show failures; the caller does. */
export const user = {
  getUserInfo,

  /** Saves the path of an uploaded picture as a user's photo, by default the current user's. */
  async updatePhoto(
    user_id: string,
    photo?: string | ((saved: ServerRecord) => unknown),
    callback?: (saved: ServerRecord) => unknown,
  ): Promise<ServerRecord | undefined> {
    if (typeof photo !== 'string') return user.updatePhoto('', user_id, photo);
    VekApiUI.loader.show();
    const service = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_UserImg';
    const { success, data, unanswered } = await VekApi.invoke(service, {
      user_id: user_id || userInfo?.USERID,
      user_img: photo,
    });
    if (!success) {
      void tellFailure({ unanswered }, '修改头像失败');
      return undefined;
    }
    const saved = recordOf(data);
    if (callback) answer(callback, saved);
    else void VekApiUI.showToast('修改头像成功');
    return saved;
  },

  updateClerkLeave(fields: Fields, callback?: Complete): Result {
    const defaults = { department_id: '', clerk_id: '', remark: '', user_name: userInfo?.USERNAME, user_leave_date: '' };
    return VekApi.invoke('keloBrelService.service.user.UpdateClerkLeaveService', VekApi.extend(defaults, fields), callback);
  },

  /**
   * Changes a clerk's status. `type`: 0 disables the account, 1 enables it, 2 the clerk leaves the company, 3 the clerk
   * returns.
   */
  updateClerkLeaveV2(fields: Fields, callback?: Complete): Result {
    const { USERID: user_id, USERNAME: user_name } = userInfo ?? {};
    const defaults = {
      user_id,
      user_name,
      department_id: '',
      clerk_id: '',
      clerk_name: '',
      remark: '',
      type: '',
      user_leave_date: '',
    };
    return VekApi.invoke('MiraBrelService.clerk.UpdateClerkLeaveStateService', VekApi.extend(defaults, fields), callback);
  },

  /** A user's grade, rewards and the like; an empty record after a failure. */
  async getUserExtendInfos(
    user_id?: string | ((extend: ServerRecord, all: ServerRecord) => unknown) | null,
    callback?: (extend: ServerRecord, all: ServerRecord) => unknown,
  ): Promise<ServerRecord> {
    if (typeof user_id === 'function') return user.getUserExtendInfos('', user_id);
    VekApiUI.loader.show();
    const service = 'MiraBrelService.user_extend.QueryUserExtendService';
    const { success, data } = await VekApi.invoke(service, { user_id: user_id || userInfo?.USERID });
    const all = success ? VekApi.getJson(data) : {};
    const extend = VekApi.getJson(VekApi.getVal(all, 'userExtend', '1'));
    answer(callback, extend, all);
    return extend;
  },

  async updatePassword(fields: Fields, callback?: Complete): Result {
    if (!fields.user_id) return refuse('用户编号不能为空', callback);
    if (!fields.user_password) return refuse('用户密码不能为空', callback);
    return VekApi.invoke('keloBrelService.service.user.UpdatebyUserPwdService', fields, callback);
  },

  queryUserList(fields?: Fields | Complete, callback?: Complete): Result {
    if (typeof fields === 'function') return user.queryUserList({}, fields as Complete);
    const defaults = { department_id: '', search: '', pageIndex: 1, pageSize: 15 };
    return VekApi.invoke('MiraBrelService.patrol.QueryUserListService', VekApi.extend(defaults, fields), callback);
  },

  /** Whether a user sells as a distributor: "0" no, "1" yes, "2" frozen. */
  checkFcUser: ({ user_id }: Fields, callback?: Complete): Result =>
    VekApi.invoke('MiraBrelService.drp.background.common.QueryUserIdentityService', { user_id }, callback),

  /**
   * Makes the user follow a member, or stop following if `concern` is "0", which means that the user follows the member
   * now. The answer is the new `concern`.
   */
  async vipConcern(
    vip_id?: string | null,
    concern?: string | number,
    user_id?: string | null,
    callback?: (concern: string) => unknown,
  ): Promise<string | undefined> {
    VekApiUI.loader.show();
    const isFollowed = String(concern) === '0';
    const act = isFollowed ? '取消关注' : '关注';
    const result = await VekApi.invoke('keloBrelService.service_collection.UpdateAttentionService', {
      vip_id: vip_id || getParameter('vip_id'),
      user_id: user_id || userInfo?.USERID,
      data_state: isFollowed ? '1' : '0',
    });
    if (!result.success) {
      void tellFailure({ ...result, msg: result.error || result.msg }, `${act}会员失败`);
      return undefined;
    }
    const now = isFollowed ? '-1' : '0';
    answer(callback, now);
    void VekApiUI.showToast(`${act}会员成功`, 1000);
    return now;
  },
};
