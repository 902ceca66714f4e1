/*
 * Lists the clerks set for one style and lets the user add or remove them. Adding and removing
 * both go through save, with status 0 or -1; a change that succeeds sets hasChanged and reloads
 * the list. On leaving, that flag decides whether the opener gets true or nothing.
 */
import { Brel, definePage, VekApi, type ServerRecord } from 'core';
import { list, save, text } from 'kit';
import { answer, close, openPopUp } from '../../_opener';

const { style_id, type, depot_id } = device.page.params;

let clerks: ReturnType<typeof list>;
let hasChanged = false;

/** The clerks who are to recommend a style. */
export const page = definePage({
  ready() {
    // The page's own close is handed over, not the imported one, as it looks at hasChanged first.
    openPopUp(page.close);
    clerks = list({
      service: () =>
        VekApi.invoke('MiraBrelService.clothing.QueryMainStyleUserService', {
          style_id,
          user_id: VekApi.getLoginUser().USERID,
          depot_ids: depot_id,
          type,
        }),
      empty: '还没有导购主推这款商品',
    });
  },

  async add() {
    const chosen = await Brel.chooseClerk({ choose_type: 'style_main', multi: '1', depot_id });
    // Leaving the chooser gives no choice, and then nothing is saved.
    if (chosen) await page.save(chosen, '0');
  },

  remove: (clerk: ServerRecord) => page.save(clerk, '-1'),

  async save(clerk: ServerRecord, status: string) {
    const clerk_id = text(clerk, 'clerk_id');
    const service = (change: object) => Brel.style.setStyleMain(change);
    const params = { clerk_id, style_id, type, status };
    if (!(await save({ service, params, failed: '修改主推导购失败', repeatable: true }))) return;
    hasChanged = true;
    clerks.reload();
  },

  /** The opener gets an answer only if something has changed. */
  close() {
    if (hasChanged) answer(true);
    else close();
  },
});
