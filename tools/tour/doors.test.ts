// Opens pages in the ways that users do: by menus, to-dos, messages, pictures and the operations for members, with the
// parameters that these pass. The tour, in contrast, opens each page directly.
import { expect, type Frame } from '@playwright/test';
import type { MenuItem } from 'core';
import type { Backoffice } from '../../backoffice';
import { editions } from '../files';
import type { TestPhone } from '../testing/phone';
import { type Door, knockAt } from './doors';
import { test } from './fixture';
import type { Guide } from './guide';
import { readPlan } from './stops';

declare const core: typeof import('core');

/**
 * The addresses of the pages by their names. An edition's page may have only its own script, and the address of the
 * common page.
 */
const pages = new Map((await readPlan()).stops.map(({ name, address }) => [name, address]));
const users = ['clerk', 'manager', 'supervisor', 'office'];

/** Opens the main window with all its tabs. */
async function openMain({ startAnew, rest }: Guide, user: string, edition = 'base'): Promise<TestPhone> {
  const phone = await startAnew();
  await phone.open('error/error', { user, edition });
  await phone.top.evaluate(
    (url) => {
      window.phone!.open({ name: 'index', url, transition: 'none' });
      window.phone!.windows.close('test');
    },
    `widget://${pages.get(`index_${edition}`) ?? 'index'}.html`,
  );
  await phone.page('index');
  await rest();
  return phone;
}

/** Calls a function of a page, as a tap does. */
const call = (page: Frame, name: string, ...given: unknown[]) =>
  page.evaluate(([what, values]) => void core.Vek.eval(what)(...values), [name, given] as const);

/** The menus that the server grants this user, including those in folders. */
const menusOf = (page: Frame): Promise<MenuItem[]> =>
  page.evaluate(async () => {
    await core.Vek.eval('getBRELUserMennus')(() => {});
    return [...Object.values(core.Menu._allmenus_), ...core.Menu.getCommonMenus()];
  });

const doorOfMenu = (home: Frame, { menuId, itemText, win_name, attr }: MenuItem): Door => ({
  name: itemText,
  window: win_name,
  knock: () =>
    home.evaluate(
      ([menu_id, text, url]) => {
        const label = core.$('<span class="vek-grid-item-text">').text(text!);
        core.Vek.eval('onMyOpClick')({}, core.$('<div>').attr({ menu_id: menu_id!, url: url! }).append(label)[0]);
      },
      [menuId, itemText, String(attr.url ?? '')],
    ),
});

/** The types of to-dos on their tab, if the edition has this tab. */
async function todosOf(phone: TestPhone): Promise<Door[]> {
  const tab = phone.top.frames().find((frame) => frame.url().includes('/html/index_task'));
  if (!tab) return [];
  const types = await tab.evaluate(() =>
    core
      .$('[msg_type_id]')
      .toArray()
      .map((tile) => core.Brel.MsgMenu.getInfo(tile.getAttribute('msg_type_id')!)!),
  );
  expect(types, 'kinds of to-dos on their tab').not.toEqual([]);
  return types.map((type) => ({
    name: type.msg_type_name,
    window: `msg_${/([^/]+?)(\.\w+)?$/.exec(type.page_address)![1]}`,
    knock: () => call(tab, 'onMsgMenuClick', type),
  }));
}

/** The window that a menu opens, as a text for comparison. */
const leadOf = ({ itemText, url, win_name, win_params }: MenuItem) => JSON.stringify([itemText, url, win_name, win_params]);

const leadsInBase = new Map<string, Promise<Set<string>>>();

/** The windows that this user's menus open in the base edition. They are read only once for all editions. */
function usualLeads({ startAnew }: Guide, user: string): Promise<Set<string>> {
  const found = async () => {
    const phone = await startAnew();
    return new Set((await menusOf(await phone.open('html/menu/groups', { user }))).map(leadOf));
  };
  if (!leadsInBase.has(user)) leadsInBase.set(user, found());
  return leadsInBase.get(user)!;
}

for (const edition of Object.keys(editions())) {
  // A manager has everything that a clerk has, so clerks are tested only in the base edition.
  for (const user of edition === 'base' ? users : users.slice(1)) {
    test(`${edition}, ${user}: the tabs show, and each menu and kind of to-do opens its page`, async ({ guide }) => {
      test.setTimeout(600_000);
      // Menus that are the same as in the base edition are tested there.
      const usual = edition === 'base' ? new Set() : await usualLeads(guide, user);
      const phone = await openMain(guide, user, edition);
      const faults = await guide.takeFaults();
      const home = await phone.page('html/index_my');
      const menus = await menusOf(home);
      expect(menus, 'menus that the server grants').not.toEqual([]);
      const own = menus.filter((menu) => !usual.has(leadOf(menu)) || pages.has(`${menu.win_params.content}_${edition}`));
      const doors = [...own.map((menu) => doorOfMenu(home, menu)), ...(await todosOf(phone))];
      faults.push(...(await knockAt(guide, 'index', doors)));
      expect(faults.join('\n')).toBe('');
    });
  }
}

/** The push messages that the server sends to a user, by type. */
function pushesTo({ db }: Backoffice, code: string): Record<number, Record<string, unknown>> {
  const { id, storeId } = db.users.find((user) => user.code === code)!;
  const exam = db.examSendings.find(({ userId }) => userId === id)!;
  const report = db.inspectionReports.find((one) => one.storeId === (storeId === '0' ? '101' : storeId) && one.rectifyBy)!;
  const question = db.patrolQuestions.find((one) => [one.handlerId, one.createdBy, ...one.copyIds].includes(id));
  return {
    1: { ref_id: '6201' },
    2: { ref_id: db.materials[0]!.id },
    3: {},
    4: { ref_id: db.growthPaths[0]!.id },
    5: { ref_id: exam?.examId, send_id: exam?.id },
    6: { ref_id: db.taskCards[0]!.id },
    7: { ref_id: db.posts[0]!.id },
    8: { ref_id: db.careTasks[0]!.id },
    9: { ref_id: db.questionnaires[0]!.id },
    101: {},
    102: {},
    103: {},
    104: { ref_id: report.id },
    105: { ref_id: report.id },
    106: { ref_id: question?.id },
    107: { ref_id: question?.id },
  };
}

for (const user of users) {
  test(`${user}: push messages and notices lead to what they are about`, async ({ guide }) => {
    test.setTimeout(600_000);
    const phone = await openMain(guide, user);
    const main = await phone.page('index');
    const { db } = phone.backoffice;
    const { id } = db.users.find(({ code }) => code === user)!;
    const pushes = Object.entries(pushesTo(phone.backoffice, user)).map(([ref_type, about]) => ({
      name: `push ${ref_type}`,
      knock: () => call(main, 'jumpPage', { params: { push: { extra: { ref_type, ...about } } } }),
    }));
    const faults = await knockAt(guide, 'index', pushes);

    const openCentre = () =>
      main.evaluate(() =>
        core.VekApiUI.openWindow('base', 'notices', { title: '消息提醒', content: 'html/user/medal/msg_remind' }),
      );
    const centre = await phone.opened('html/user/medal/msg_remind', openCentre);
    // Messages of two types open nothing.
    const own = db.notifications.filter(({ userId, kind }) => userId === id && !['10008', '10009'].includes(kind));
    const notices = [...new Map(own.map((one) => [one.kind, one])).values()].map((one) => ({
      name: `notice ${one.kind}`,
      knock: () =>
        call(centre, 'prcNotifyClick', {
          msg_id: one.id,
          push_type_code: one.kind,
          push_sub_type: one.subKind,
          ref_id: one.refId,
          type_name: one.kindName,
          EXTRAS: one.extras ? JSON.stringify(one.extras) : null,
        }),
    }));
    faults.push(...(await knockAt(guide, 'notices', notices)));
    expect(faults.join('\n')).toBe('');
  });
}

test('the pictures on the home tab lead to what they show', async ({ guide }) => {
  test.setTimeout(600_000);
  const phone = await openMain(guide, 'clerk', 'tkw');
  const home = await phone.page('html/index_my');
  const doors = phone.backoffice.db.slides.map(({ kind, refId }) => ({
    name: `picture of kind ${kind}`,
    knock: () => call(home, 'openSlide', { type: kind, REF_ID: refId }),
  }));
  expect((await knockAt(guide, 'index', doors)).join('\n')).toBe('');
});

for (const edition of Object.keys(editions())) {
  test(`${edition}: all that staff do for a member opens`, async ({ guide }) => {
    test.setTimeout(600_000);
    const phone = await guide.startAnew();
    const page = await phone.open('html/vip/index', { user: 'manager', edition, title: '会员', params: { vip_id: '70001' } });
    await guide.rest();
    const tiles = page.locator('.options .vek-grid-item:visible');
    const names = (await tiles.allInnerTexts()).map((text) => text.trim());
    expect(names).toContain('打电话');
    const doors = names.map((name, at) => ({ name, knock: () => tiles.nth(at).dispatchEvent('click') }));
    // Following a member opens no page.
    const others = doors.filter(({ name }) => !name.endsWith('关注'));
    expect((await knockAt(guide, 'test', others)).join('\n')).toBe('');
  });
}
