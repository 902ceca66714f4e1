/*
 * Shows a member's sizes, descriptions, purchase figures and solved problems, each block loaded by
 * itself so that one failure leaves the others usable. Sizes and descriptions are rows edited one
 * at a time: an editor yields a value, `modifyVipExtendInfo` passes it to `saveField`, and that
 * shows what is then stored. The problems are edited in a page of their own, which reports back by
 * an event.
 */
import { $, definePage, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, money, record, text } from 'kit';
import {
  type Editor,
  type Field,
  type FieldValue,
  fieldRows,
  itself,
  listEditor,
  loadItems,
  textEditor,
} from '../../../shared/fieldRows';
import { aboutMember, onEntryChange, openEntry, vip_id } from '../../_member';
import { type Facts, loadRows, saveField } from '../../_rows';

const services = 'keloBrelService.service_collection';
const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';

let sizes: FieldValue[] = [];

/**
 * The four size rows share one list, fetched when the first of them is opened. An empty list isn't
 * kept, so the next tap tries again.
 */
async function loadSizes(): Promise<FieldValue[]> {
  if (!sizes.length) sizes = await loadItems(`${q71}/Q71_Output_VipSizeList`, {}, '获取尺码列表失败');
  return sizes;
}

/** Opens a pop-up that puts the colour type together from choices. */
const colourEditor: Editor = async (_, val) => {
  const name = 'infos_consumption_colourtype';
  const chosen = await VekApiUI.ask<string>({
    url: `html/vip/${name}`,
    name,
    eventName: 'onColourtypeEvent',
    params: { val },
  });
  // Tells a closed pop-up from a cleared colour type: both would be falsy, but only the latter is
  // a string and gets saved.
  return typeof chosen === 'string' ? itself(chosen.trim()) : undefined;
};

const sizeFields: Field[] = [
  { name: 'vip_topsize', label: '上装', editor: listEditor(loadSizes) },
  { name: 'vip_bottomsize', label: '下装', editor: listEditor(loadSizes) },
  { name: 'vip_shoesize', label: '鞋码', editor: listEditor(loadSizes) },
  { name: 'vip_bodysize', label: '全身', editor: listEditor(loadSizes) },
];

const descriptions: Field[] = [
  { name: 'vip_colourtype', label: '色彩类型', editor: colourEditor },
  { name: 'vip_bodytype', label: '体型特征', editor: textEditor({ rows: 3 }) },
  { name: 'vip_dressstyle', label: '着装风格', editor: textEditor({ rows: 3 }) },
  { name: 'vip_matchadvice', label: '搭配建议', editor: textEditor({ rows: 3 }) },
];

/** A size has a code and, beside it, a name. */
const read: Facts['read'] = (known, name) => ({ value: text(known, name), shown: text(known, `${name}_NAME`, name) });
const described: Facts = {
  service: `${services}.QueryDedicatedFileService`,
  params: { vip_id },
  names: descriptions.map(({ name }) => name),
  read,
  failure: '获取会员描述分析信息失败',
};
/**
 * Sizes are read from another service than the descriptions, and its parameter for the member is
 * `vip_code` rather than `vip_id`.
 */
const measured: Facts = {
  service: `${q71}/Q71_Output_VipFourSize`,
  params: { vip_code: vip_id },
  names: sizeFields.map(({ name }) => name),
  read,
  failure: '获取尺码信息失败',
};

/**
 * The keys are the field names of the answer, and their order here is the order on the page. The
 * ending matters too: `buy_sums` is shown as money, `buy_nums` as a plain number.
 */
const facts: Record<string, string> = {
  first_buy_date: '首次消费',
  last_buy_date: '最近消费',
  last_buy_depot: '最近店铺',
  buy_sums: '累计消费',
  year_buy_sums: '近一年消费',
  buy_times: '购买次数',
  buy_nums: '购买件数',
  avg_bill_sums: '客单价',
  max_bill_sums: '最高单笔',
  avg_rate: '平均折扣',
};

/** Counts and rates have two decimals at most; days and names stay as they are. */
function shownFact(field: string, value: string): string {
  if (field.endsWith('_sums')) return money(value);
  return VekApi.isNumber(value) ? String(VekApi.getFloatValue(value)) : value || '-';
}

/** What a member wears, how she buys, and which problems the store has solved for her. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    // The rows must exist before `loadRows` runs, as it shows or hides them and fills in their
    // values.
    fieldRows('.size-rows', sizeFields, page.modifyVipExtendInfo);
    fieldRows('.descriptions', descriptions, page.modifyVipExtendInfo);
    void loadRows('.descriptions', described);
    void loadRows('.size-rows', measured);
    page.getVipConsumption();
    page.listQuestions();
  },

  // The column decides which record is read before and after saving. Whatever isn't a size counts
  // as a description, so a new size field has to be listed in `sizeFields`.
  modifyVipExtendInfo: (column: string, wanted: FieldValue): Promise<unknown> =>
    saveField(measured.names.includes(column) ? measured : described, {
      name: column,
      wanted,
      // Sizes and descriptions are saved by the same service, one column at a time. The call can
      // therefore ignore the record as it is now.
      call: () => ({ service: `${services}.UpdateDedicatedFileService`, params: { vip_id, column, content: wanted.value } }),
      failure: '修改会员拓展信息失败',
      toastMilliseconds: 1000,
    }),

  getVipConsumption() {
    const figures = record({
      at: '.consumption',
      row: 'consumption',
      service: 'miraBillsVipService.vip.archives.QueryVipConsumptionInforById',
      query: { v1: aboutMember() },
      empty: '暂无数据，点击重新获取',
      fields: (known) => ({
        facts: html`${Object.entries(facts).map(
          ([field, name]) => html`<div class="fact"><span>${name}</span><b>${shownFact(field, text(known, field))}</b></div>`,
        )}`,
      }),
    });
    // The handler sits on the container, because the message for an empty answer only appears
    // later. Failure blocks are left out of it.
    $('.consumption').on('click', '.nodata:not(.failed)', () => void figures.reload());
  },

  listQuestions() {
    const questions = list({
      at: '.questions',
      row: 'question',
      service: 'com.kelo.app.service.spend.QueryQuesPageService',
      pageSize: 10,
      // This service takes the list's page number as it is, unlike the one for joined activities,
      // which needs it lowered by one.
      query: ({ page: pageindex, size: pagesize }) => ({ vip_id, pageindex, pagesize }),
    });
    // The form for a problem opens as a page of its own, so the list learns of a saved entry only
    // through this event.
    onEntryChange('onAddQuestion', questions.reload);
  },

  addQuestion: () => openEntry('addQuestion', '添加问题及解决方案', 'html/vip/question'),
  onQuestionClick: (question: ServerRecord) =>
    openEntry('editQuestion', '修改问题及解决方案', 'html/vip/question', {
      question_id: text(question, 'p1043_id'),
      problem: text(question, 'service_problem'),
      solution: text(question, 'service_solution'),
    }),
});
