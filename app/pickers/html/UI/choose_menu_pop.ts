import { $, Dates, datesOf, definePage, Vek, VekApiUI } from 'core';
import { drawChoices, readChoices, type Choice } from '../../_choices';
import { restyle, shade } from '../../_look';
import { hangMenu } from '../../_menu';
import { answer, close, leave, openPopUp } from '../../_opener';

const { params } = device.page;
const { title, position, marginTop, marginLeft, marginRight, value, start, end, date, enddate } = params;
const isDates = ['1', 'true'].includes(String(params.isDteType));
const isRange = String(params.range) === '1';
const choices = readChoices(params.items, { valueName: params.textValue, valueTextName: params.textName || 'name' });

/** The end of a preset such as "this month", which may have to be today. */
function upToToday(day: string | undefined): string | undefined {
  const today = Dates.format(new Date(), 'yyyy-MM-dd');
  return String(params.endToday) === '1' && day && day > today ? today : day;
}

/** A short list to choose from: of items, or of date presets. */
export const page = definePage({
  ready() {
    openPopUp();
    if (title) $('.excomfirm-head').removeClass('dn').find('.vek-comfirm-title').text(title);
    restyle({ '.dialog-mask': { 'background-color': params.backgroundColor || shade(params.opacity) } });
    hangMenu(position, { top: marginTop, left: marginLeft, right: marginRight });
    drawChoices(choices, choices.filter((choice) => value !== undefined && choice.is(value)).slice(0, 1));
  },

  close,
  leave,

  choose({ index, item }: Choice) {
    if (isDates) void page.chooseDates(item as Record<string, any>);
    else answer({ index, value: item });
  },

  async chooseDates(item: Record<string, any>) {
    const [type, name, code] = ['type', 'name', 'value'].map((key) => Vek.getVal(item, key, '1'));
    if (!/^\d$/.test(String(type))) return;
    if (String(type) === '7') {
      const chosen = await VekApiUI.showDateChoose({ date, enddate });
      if (!chosen) return;
      const day = upToToday(chosen.date);
      return answer({ ...chosen, type, date: day, name: day });
    }
    const dates =
      String(type) === '4'
        ? await VekApiUI.showDateChoose({ range: isRange ? '1' : '0', range_start: start, range_end: end, enddate })
        : datesOf(String(type), isRange);
    if (!dates) return;
    answer({ ...dates, ...(isRange && dates.end && { end: upToToday(dates.end) }), type, value: code, name });
  },
});
