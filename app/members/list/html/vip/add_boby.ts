import { $, createRows, definePage, type ServerRecord, VekApiUI } from 'core';
import { form, rowsOf, text } from 'kit';
import { chooseBirthday, fillBirthday } from '../../enrolment/_birthday';

const { paramBobyList, preWin, preFrame } = device.page.params;

/** The number of the last child that was added. It tells the rows of one child from those of the others. */
let lastKey = 0;

const renumber = () => $('.child .number').text((at) => `宝宝 ${at + 1}`);

function addBlock(child: ServerRecord = {}): HTMLElement {
  const key = ++lastKey;
  const [block] = createRows($('#child').html(), [{ key }]);
  $('form').append(block!);
  for (const name of ['vip_name', 'vip_height']) form.fill(`${name}-${key}`, text(child, name));
  form.fill(`vip_sex-${key}`, text(child, 'vip_sex') || '0');
  fillBirthday(`vip_birth-${key}`, text(child, 'vip_birth'));
  renumber();
  return block!;
}

function readBlock(block: HTMLElement, at: number): ServerRecord {
  const { key } = $.data(block, 'record');
  const fields = ['vip_name', 'vip_sex', 'vip_birth', 'vip_height'].map((name) => [name, form.value(`${name}-${key}`)]);
  return { ...Object.fromEntries(fields), index: at + 1 };
}

/** The children of a member who is being enrolled. The enrolment form gets them when the clerk leaves this page. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const given = rowsOf(paramBobyList);
    for (const child of given.length ? given : [{}]) addBlock(child);
  },

  onRightBtnClick: () => addBlock().scrollIntoView({ block: 'nearest' }),

  onDelete(_: unknown, button: HTMLElement) {
    $(button).closest('.child').remove();
    renumber();
  },

  chooseBirthday: ({ key }: ServerRecord) => chooseBirthday(`vip_birth-${key}`),

  onKeyBackCall(): boolean {
    const bodyList = $('.child').toArray().map(readBlock);
    if (bodyList.some((child) => !child.vip_name || !child.vip_birth || !child.vip_height)) {
      void VekApiUI.showToast('必填项不能为空');
      return false;
    }
    VekApiUI.sendEvent('addBody', { bodyList }, preWin, preFrame);
    return true;
  },
});
