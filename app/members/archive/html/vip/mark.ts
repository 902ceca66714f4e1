/*
 * Draws a member's tags as tabs of chips and editable rows, and saves or deletes a tag with each
 * entry. A refresh fetches the whole tree, but a tab's content is built only when it is first
 * opened. Chips and typed rows take different ways in and meet in one sending method, which also
 * notifies the opener if it gave an event name. Chips are rolled back after a failed save, while
 * typed values are remembered for the next attempt.
 */
import { $, Brel, createRows, definePage, html, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { failureBlock, number, onDoubt, request, rowsOf, save, text } from 'kit';
import { askText } from '../../../shared/fieldRows';
import { aboutMember, vip_id } from '../../_member';

const { eventName } = device.page.params;
const [oneChoice, severalChoices] = [3, 4];

const rowsIn = (record: ServerRecord, name: string) => rowsOf(VekApi.getVal(record, name, '1'));

/**
 * Line breaks are removed without a space in their place, so two lines 'ab' and 'cd' become
 * 'abcd'.
 */
const oneLine = (written: string) => written.replace(/[\r\n]+/g, '').trim();

/** Values that could not be saved, by the codes of their tags. The next try begins with them. */
const unsaved = new Map<string, string>();

/** Asks for a tag's new value. The answer is undefined when the clerk cancels. */
type Ask = (title: string, value: string) => Promise<string | undefined>;

const askLine: Ask = (title, value) => askText(title, value);
const askLines: Ask = async (title, value) => {
  const typed = await askText(title, value, { rows: 3 });
  return typed === undefined ? undefined : oneLine(typed);
};

const askNumber: Ask = async (title, value) => {
  const typed = await askText(title, value, { inputMode: 'numeric' });
  // A cancelled prompt passes through as undefined. Only digits are accepted: '12' passes, while
  // '1.5', '-1' and an empty text bring the message.
  if (typed === undefined || /^\d+$/.test(typed)) return typed;
  // Also yields undefined, so for the caller a refused entry is the same as a cancelled one.
  return void VekApiUI.showToast('请输入数字');
};

/** A month and a day. The year is there only if the picker gives one. */
const askDay: Ask = async (_, date) => {
  const choice = await VekApiUI.showDateChoose({ type: 'date_day', ...(date && { date }) });
  // Missing parts are dropped before joining: month 5 and day 1 without a year give '5-1'. A
  // cancelled picker gives no text at all.
  return choice && [choice.year, choice.month, choice.day].filter(Boolean).join('-');
};

/**
 * The keys are kinds of tags. The two choice kinds, 3 and 4, are absent because chips handle them,
 * and drawing uses this table to decide whether a row can be edited.
 */
const editors: Record<number, Ask> = { 1: askLine, 2: askLines, 5: askDay, 6: askNumber, 7: askLine };

/** The tags of a member: choices and short facts. Each is saved as soon as the clerk has entered it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onDoubt(page.refresh);
    void page.refresh();
  },

  async refresh(): Promise<void> {
    VekApiUI.loader.show();
    const { success, data, msg } = await request('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipTagByVipId', aboutMember());
    const groups = rowsOf(data);
    // Has to be read before the tabs are emptied below, or the clerk would lose the open tab with
    // each refresh. When no tab is open it is -1 and matches no group.
    const open = $('.vektab.active').index();
    const place = $('.tabs').empty();
    if (!success) return void failureBlock('nodata failed', { msg: msg || '获取会员标签失败' }, page.refresh).appendTo(place);
    if (!groups.length) return void place.html('<div class="nodata">尚未设置会员标签</div>');
    place.createVekTab({
      tabs: groups.map((group, at) => ({
        name: text(group, 'TYPE_NAME'),
        code: text(group, 'TYPE_CODE'),
        isActive: at === open,
      })),
      borderBottom: true,
      onTabClick(_tab, pane, { code }) {
        // A pane that already has content is left alone, so going back to a tab doesn't draw it
        // twice.
        if (pane.childElementCount) return;
        // Groups that share a code are drawn together. Only their direct types get the level
        // class, as the recursion passes none on.
        const ofTab = groups.filter((group) => text(group, 'TYPE_CODE') === code);
        $(pane).append(ofTab.flatMap((group) => page.blocksOf(group, 'level2')));
      },
    });
  },

  /**
   * Draws the types beneath `above`, each followed by the types beneath it. A type that is out of use is left out with all
   * beneath it.
   */
  blocksOf: (above: ServerRecord, level = ''): HTMLElement[] =>
    rowsIn(above, 'CHILDS')
      .filter((type) => number(type, 'TYPE_STATE') === 1)
      .flatMap((type) => [...page.draw(type, level), ...page.blocksOf(type)]),

  draw(type: ServerRecord, level: string): HTMLElement[] {
    const kind = number(type, 'TYPE_TYPE');
    const chip = (option: ServerRecord) => {
      const state = number(option, 'SELOPTION') === 1 ? 'checked' : '';
      const name = text(option, 'OPTION_NAME');
      return html`<div class="vek-op ${state}" tap="onOptionClick" val="${text(option, 'OPTION_CODE')}">${name}</div>`;
    };
    // The value for empty is the reverse of the server's OPTION_MUST: a required choice, '1',
    // becomes '0', and anything else becomes '1'.
    return createRows(VekApiUI.getTemplateByID('type'), [type], () => ({
      level,
      isChoice: kind === oneChoice || kind === severalChoices,
      multi: kind === severalChoices ? '1' : '0',
      empty: text(type, 'OPTION_MUST') === '1' ? '0' : '1',
      choices: html`${rowsIn(type, 'options').map(chip)}`,
      editor: kind in editors,
    }));
  },

  /** The chip changes at once, and changes back when the choice can't be saved. */
  onOptionClick(type: ServerRecord, chip: HTMLElement) {
    const group = $(chip).parent();
    // Must be collected before the click is handled, since that already changes the classes. It is
    // what the rollback below restores.
    const before = group.children('.checked');
    onVekOpClick(chip, async (isChosen) => {
      const code = chip.getAttribute('val')!;
      const change = { type, code, value: oneLine(chip.textContent!), type_type: number(type, 'TYPE_TYPE') };
      // A chip that is now checked is added and one that is now unchecked is deleted. Success ends
      // here; failure goes on to the rollback.
      if (await (isChosen ? page.commit(change) : page.del(change))) return;
      group.children().removeClass('checked');
      before.addClass('checked');
    });
  },

  async onVipRowClick(type: ServerRecord, row: HTMLElement) {
    const output = $(row).children('output');
    const code = text(type, 'TYPE_CODE');
    const ask = editors[number(type, 'TYPE_TYPE')]!;
    // A value left over from a failed save comes before the one on the row. Only kinds in the
    // editor table may get here, as the lookup isn't checked.
    const value = await ask(oneLine(text(type, 'TYPE_NAME')), unsaved.get(code) ?? output.text().trim());
    // Forgotten as soon as the editor closes, so cancelling also gives up the kept value. A new
    // failure stores the latest one again.
    unsaved.delete(code);
    if (value === undefined) return;
    if (await page.commit({ type, code, value })) output.text(value);
    else unsaved.set(code, value);
  },

  async commit(change: Change): Promise<boolean> {
    if (!(await page.send('AddTagService', change))) return false;
    // The reward is asked for only after a successful save, and isn't waited for, so its outcome
    // can't affect the result. Deleting a tag doesn't come through here.
    void Brel.getGoldreward({ ref_id: vip_id, type: '1009', sub_type: '10090001' }, () => {});
    return true;
  },

  del: (change: Change): Promise<boolean> => page.send('deleteTagService', change),

  async send(method: string, { type, code, value, type_type }: Change): Promise<boolean> {
    // For a typed fact, type_code and both option codes are the same, because the caller passes
    // the type's own code. For a chip the option codes are those of the chip, and type_type is
    // added.
    const params = {
      create_name: VekApi.getLoginUser().USERNAME,
      vip_id,
      dict_group_id: '',
      type_code: text(type, 'TYPE_CODE'),
      option_code: code,
      option_code_value: code,
      option_datavalue: value,
      ...(type_type && { type_type }),
    };
    const saved = await save({
      service: `com.kelo.app.service.tag.${method}`,
      params,
      done: '更新成功',
      repeatable: true,
    });
    if (saved && eventName) VekApiUI.sendEvent(eventName, saved.data);
    return Boolean(saved);
  },
});

/**
 * One tag to be saved or deleted. The code is the option's for a chip and the type's own for a
 * typed fact.
 */
interface Change {
  type: ServerRecord;
  code: string;
  value: string;
  /** Only choices have this. */
  type_type?: number;
}
