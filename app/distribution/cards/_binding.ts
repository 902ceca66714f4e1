import { type ServerRecord, VekApiUI } from 'core';
import { covered, request, rowsOf, save, text } from 'kit';
import { me } from '../_me';

const services = 'MiraBrelService.drp.precard';

interface Member {
  vip_id: string;
  /** The name that the question shows. */
  name: string;
  mobile: string;
  card_id: string;
}

const memberOf = (record: ServerRecord, name = text(record, 'VIP_NAME')): Member => ({
  vip_id: text(record, 'VIP_ID'),
  name,
  mobile: text(record, 'VIP_MOBILE'),
  card_id: text(record, 'CARD_ID'),
});

/** Lets the user choose one of several members. */
async function VIPlist(members: ServerRecord[]): Promise<Member | undefined> {
  const textData = members.map((member) => ({
    ...member,
    value: text(member, 'VIP_ID'),
    name: `${text(member, 'VIP_NAME')}(手机号 ${text(member, 'VIP_MOBILE')})`,
  }));
  const options = { textTitle: '选择会员', textData, valueName: 'value', valueTextName: 'name' };
  const choice = await VekApiUI.showMiddleMenu<ServerRecord>(options);
  return choice?.value && memberOf(choice.value, choice.value.name);
}

/** Lets the user search for a member. After a search without results the typed text is still there. */
async function findMember(typed = ''): Promise<Member | undefined> {
  const answer = await VekApiUI.showInputDialog({
    textTitle: '绑定会员账号',
    textHolder: '会员姓名/手机号/VIP卡号',
    textDefault: typed,
    rows: 1,
  });
  if (answer?.index !== 1) return undefined;
  const queryStr = String(answer.value ?? '');
  if (!queryStr.trim()) {
    await VekApiUI.showToast('必填不能为空！', 1000);
    return findMember();
  }
  const { success, msg, data } = await covered(request(`${services}.QueryVipInfoListService`, { queryStr }));
  const members = success ? rowsOf(data) : [];
  if (members.length > 1) return VIPlist(members);
  if (members[0]) return memberOf(members[0]);
  await VekApiUI.showToast(success ? '没有找到会员！' : msg || '查询会员失败', 1000);
  return findMember(queryStr);
}

/** Binds a stored-value card to a member, or without a card the user's own account. Answers true when it is bound. */
async function BingServer(member: Member, iccard_id?: string): Promise<boolean> {
  const { vip_id, name, mobile } = member;
  const saved = await save({
    service: `${services}.${iccard_id ? 'BindVipICCardService' : 'InsertUserVipBindService'}`,
    params: iccard_id ? { iccard_id, vip_id } : { ...me(), vip_id },
    confirm: {
      showHead: false,
      msg: iccard_id ? `确定将储值卡号为${iccard_id}绑定到会员${name}吗?` : `确定将当前账号与会员${name}(${mobile})绑定吗?`,
    },
    done: '绑定成功',
    failed: '绑定失败',
  });
  return saved !== undefined;
}

export async function bindToMember(iccard_id?: string): Promise<boolean> {
  const member = await findMember();
  return member !== undefined && BingServer(member, iccard_id);
}
