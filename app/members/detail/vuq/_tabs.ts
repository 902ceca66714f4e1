/*
 * Supplies four tabs for the member page and the controls that narrow their lists. The controls
 * don't touch the rows: they change a chip, `filter` or `careDates` and then refresh the active
 * tab, whose `ask` reads that state when it builds its request. Both tabs of goods share one
 * `filter`, while each has its own panel with groups from the server. The order of the tabs
 * matters, because panels and other code find them by position.
 */
import { $, Dates, definePage, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, request, rowsOf, text } from 'kit';
import { lastMonths, yearBack } from '../../shared/periods';
import { onAddWhRemark, remarkLines } from '../../shared/remarks';
import { thisYear } from '../_chartKinds';
import { vip_id as vipId } from '../_member';
import { chooseChip, chosenIn } from '../_section';
import { care, careFields, type MemberTab, memberTabs, recommended, tags, wardrobe } from '../_tabs';
import { path, yearsOfStore } from './_years';

const content_type = 'application/json';
const allYears = '-2';

/** The last answer of the side filter, which both tabs of goods use. */
let filter: ServerRecord = {};

/** The periods of the chips above the care records, by the chips' codes. The last chip asks for a range. */
const ranges: Record<string, () => Partial<Dates.DayRange>> = {
  '-1': () => ({}),
  1: () => lastMonths(1),
  2: () => yearBack(0),
  3: () => yearBack(1),
  5: () => yearBack(2),
};
/**
 * Holds a function rather than two dates, so that a period such as the last month is worked out
 * anew for each request.
 */
let careDates = ranges[1]!;

/**
 * The chooser starts from the current period. A chosen range is wrapped in a function to fit
 * `careDates`; closing the chooser gives undefined.
 */
async function chooseOwnDates(): Promise<typeof careDates | undefined> {
  const { start: range_start, end: range_end } = careDates();
  const range = await VekApiUI.showDateChoose({ range: '1', must: '1', range_start, range_end });
  return range && (() => range);
}

async function askWardrobe(query: ServerRecord): Promise<RequestResult> {
  const years = await yearsOfStore();
  // The chips are drawn at the first request that finds the years, and later ones keep the user's
  // choice. With `back` 1 in 2024 they are 全部, 2024 and 2023.
  if (years && !chosenIn('.wardrobe-years')) {
    const chips = [0, 1, 2].slice(0, years.back + 1).map((back) => ({ name: thisYear() - back, val: thisYear() - back }));
    chooseChip(draw('.wardrobe-years', 'year', [{ name: '全部', val: allYears }, ...chips] as ServerRecord[]).children()[0]!);
  }
  // Read after the drawing above, which chooses the first chip. If there are no chips, the request
  // covers all years.
  const year = chosenIn('.wardrobe-years') || allYears;
  return request(`${path}/wardrobe`, { ...query, vipId, year, ...filter, content_type, date: years?.date });
}

function askCare(query: ServerRecord): Promise<RequestResult> {
  const { start, end } = careDates();
  $('.care-dates').text(start ? `${start} ~ ${end}` : '');
  // Dates are sent as a pair or not at all. The period with code -1 has none and so asks for every
  // record.
  const dates = start && end ? { begDate: `${start} 00:00:00`, endDate: `${end} 23:59:59` } : {};
  return request(`${path}/task`, { ...query, vipId, type: -2, ...dates });
}

function careRow(record: ServerRecord): ServerRecord {
  // A time that can't be read is shown as empty.
  const time = VekApi.getDate(text(record, 'wh_time'));
  return {
    ...careFields(record),
    wh_time: time ? Dates.format(time, 'yyyy-MM-dd HH:mm') : '',
    showAddRemark: text(record, 'user_id') === String(VekApi.getLoginUser().USERID),
    remarks: remarkLines(VekApi.getVal(record, 'subList', '1')),
  };
}

/**
 * The first two must stand in the same order as `panels`, which is looked up by the active tab's
 * number.
 */
export const filteredTabs: MemberTab[] = [
  { ...wardrobe, bar: 'wardrobe-bar', ask: askWardrobe },
  {
    ...recommended,
    bar: 'recommended-bar',
    ask: (query) => request(`${path}/choosed`, { ...query, vipId, ...filter, content_type }),
  },
  tags,
  { name: care.name, row: care.row, bar: 'care-bar', fields: careRow, ask: askCare },
];

/** The side filter of each tab of goods, with the groups that the server has offered for it. */
const panels: { name: string; ask(date: string): Promise<RequestResult>; groups?: ServerRecord[] }[] = [
  { name: 'clothesSearchFilter', ask: (date) => request(`${path}/wardrobe/filter`, { vipId, date }) },
  { name: 'clothesCommandSearchFilter', ask: () => request(`${path}/choosed/filter`, { vipId }) },
];

/** Loads the groups of a side filter. If that fails, the answer is the server's reason. */
async function loadGroups(panel: (typeof panels)[number]): Promise<string> {
  const years = await yearsOfStore();
  const result = years && (await panel.ask(years.date));
  // A failure leaves `groups` unset, and that is what makes `toChooseFilter` try again.
  if (result?.success) panel.groups = rowsOf(result.data);
  return result?.msg ?? '';
}

/** The controls above the lists. */
export const tabFilters = definePage({
  loadFilters: () => panels.forEach((panel) => void loadGroups(panel)),

  // Chooses without refreshing, which is left to the caller. Before the chips are drawn it finds
  // none and does nothing.
  resetYear: () => $('.wardrobe-years > :first-child').each((_, chip) => void chooseChip(chip)),
  chooseYear: (_: unknown, chip: HTMLElement) => chooseChip(chip) && memberTabs.refresh(),

  async toChooseFilter() {
    // Works for the first two tabs, which are the ones that have a panel.
    const panel = panels[memberTabs.activeTab()]!;
    // Groups loaded earlier are used again, so the server is asked here only if that has not
    // succeeded yet.
    const failure = panel.groups ? '' : await loadGroups(panel);
    const { name, groups: content } = panel;
    if (!content) return void VekApiUI.showToast(failure || '查询数据失败');
    const eventName = `on${name}Choosed`;
    const chosen = await VekApiUI.ask({ url: 'html/vip/clothes_filter', name, eventName, params: { filters: filter, content } });
    // Anything but an object means that no choice was made, and the former filter stays.
    if (!VekApi.isObject(chosen)) return;
    filter = chosen;
    // The button is marked as long as at least one value of the filter is set.
    $('[tap="toChooseFilter"]').toggleClass('soft', Object.values(filter).some(Boolean));
    memberTabs.refresh();
  },

  async onDateTypeItem(_: unknown, chip: HTMLElement) {
    // A chip whose code is not in `ranges` asks for dates. If none are chosen, the former chip and
    // period stay as they are.
    const period = ranges[chip.getAttribute('val')!] ?? (await chooseOwnDates());
    if (!period) return;
    // Must be set before the refresh, because `askCare` reads it for both the request and the
    // dates on show.
    careDates = period;
    chooseChip(chip);
    memberTabs.refresh();
  },

  onAddWhRemark,
});
