import { type Ask, Refusal, service } from '../../../server/service';
import { memberOf } from '../../detail/member';
import { ownRows } from '../rows';
import type { TagType } from '../tables/tags';

const [oneChoice, severalChoices] = [3, 4];
const isChoice = ({ kind }: TagType) => kind === oneChoice || kind === severalChoices;
const optionCode = ({ code }: TagType, at: number) => `${code}${at + 1}`;

/** The tag types below a group or a type, each with the member's tags. */
function branch(ask: Ask, above: string): object[] {
  const own = ownRows(ask, ask.db.memberTags);
  return ask.db.tagTypes
    .filter(({ parentCode }) => parentCode === above)
    .map((type) => {
      const values = own.filter(({ typeCode }) => typeCode === type.code).map(({ value }) => value);
      return {
        TYPE_CODE: type.code,
        TYPE_NAME: type.name,
        TYPE_STATE: type.active ? 1 : 0,
        TYPE_TYPE: type.kind,
        TYPE_VALUE: isChoice(type) ? '' : (values[0] ?? ''),
        OPTION_MUST: type.required ? '1' : '0',
        options: type.options.map((name, at) => ({
          OPTION_CODE: optionCode(type, at),
          OPTION_NAME: name,
          SELOPTION: values.includes(name) ? 1 : 0,
        })),
        CHILDS: branch(ask, type.code),
      };
    });
}

service('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipTagByVipId', { form: 'invoke', keys: 'vip_id vipcode depot_id' }, (ask) =>
  ask.db.tagGroups.map(({ code, name }) => ({ TYPE_CODE: code, TYPE_NAME: name, TYPE_STATE: 1, CHILDS: branch(ask, code) })),
);

const change = 'create_name vip_id dict_group_id type_code option_code option_code_value option_datavalue type_type?';

/** The tag type and the value that a call names. For a choice, the call sends the code of an option instead of the value. */
function wanted({ db, text }: Ask) {
  const type = db.tagTypes.find(({ code, active }) => code === text('type_code') && active);
  if (!type) throw new Refusal('该标签已停用');
  if (!isChoice(type)) return { type, value: text('option_datavalue') };
  const value = type.options.find((_, at) => optionCode(type, at) === text('option_code'));
  if (!value) throw new Refusal('该选项已停用');
  return { type, value };
}

/** Removes one value of a tag type from a member or, without `value`, all values of this type. */
function remove({ db }: Ask, memberId: string, { code }: TagType, value?: string): void {
  db.memberTags = db.memberTags.filter(
    (tag) => tag.memberId !== memberId || tag.typeCode !== code || (value !== undefined && tag.value !== value),
  );
}

service('com.kelo.app.service.tag.AddTagService', { form: 'invoke', keys: change }, (ask) => {
  const { id: memberId } = memberOf(ask);
  const { type, value } = wanted(ask);
  // A new value replaces the old ones, unless the type allows several choices.
  remove(ask, memberId, type, type.kind === severalChoices ? value : undefined);
  if (value) ask.db.memberTags.push({ memberId, typeCode: type.code, value });
});

service('com.kelo.app.service.tag.deleteTagService', { form: 'invoke', keys: change }, (ask) => {
  const { id: memberId } = memberOf(ask);
  const { type, value } = wanted(ask);
  const kept = ownRows(ask, ask.db.memberTags).filter(({ typeCode }) => typeCode === type.code);
  if (type.required && kept.length < 2) throw new Refusal(`${type.name}不能为空`);
  remove(ask, memberId, type, value);
});
