// Actions of a user. Each first waits for its element, and then until the screen has changed, so that a test also works
// on a slow machine.
import { expect, type Frame, type Locator } from '@playwright/test';
import { tapAgain, type TestPhone } from './phone';

/** The newest pop-up of these kinds for which `see` succeeds. An earlier one may still be closing. */
async function popUp(phone: TestPhone, kinds: string, see: (popUp: Frame) => Promise<void>): Promise<Frame> {
  const address = new RegExp(`widget/(${kinds})(_[a-z]+)?\\.html`);
  let found: Frame | undefined;
  await expect(async () => {
    found = phone.top
      .frames()
      .reverse()
      .find((frame) => address.test(frame.url()));
    expect(found, `${kinds} lies over the window`).toBeTruthy();
    await see(found!);
  }).toPass({ intervals: [20, 50, 100] });
  return found!;
}

const gone = (popUp: Frame) => expect.poll(() => popUp.isDetached(), 'the pop-up has gone').toBe(true);

/** The question or message over the window that contains these words, for a test that checks more of it. */
export const asked = (phone: TestPhone, words: string | RegExp): Promise<Frame> =>
  popUp(phone, 'html/UI/transparent_pop', (one) => expect(one.getByRole('dialog')).toContainText(words, { timeout: 500 }));

/** Answers the question that contains these words: with yes, or by the button of this name. */
export async function reply(phone: TestPhone, words: string | RegExp, button?: string): Promise<void> {
  const question = await asked(phone, words);
  await (button ? question.getByRole('button', { name: button, exact: true }) : question.locator('.surebtn')).click();
  await gone(question);
}

/** Closes a pop-up that only shows a message. */
export async function dismiss(note: Frame): Promise<void> {
  await note.getByText('知道了').click();
  await gone(note);
}

/**
 * Chooses an entry from the list or menu over the window. `entry` is its whole text or a part of it. For other pop-ups
 * that close after the choice, pass their address.
 */
export async function choose(
  phone: TestPhone,
  entry: string,
  address = 'html/UI/modal_menu_middle|html/UI/choose_menu_pop',
): Promise<void> {
  let choice: Locator;
  const menu = await popUp(phone, address, async (one) => {
    const named = one.getByText(entry, { exact: true });
    choice = (await named.count()) ? named : one.getByText(entry);
    await expect(choice).toBeVisible({ timeout: 500 });
  });
  await choice!.click();
  await gone(menu);
}

/** Types into a field, and presses Enter. */
export async function typeIn(field: Locator, text: string): Promise<void> {
  await field.fill(text);
  await field.press('Enter');
}

/** Types into the dialog with this title that asks for a text or a number, and confirms it. */
export async function enter(phone: TestPhone, title: string, text: string): Promise<void> {
  const dialog = await popUp(phone, 'html/UI/modal_dialog_input', (one) =>
    expect(one.locator('.vek-comfirm-title')).toContainText(title, { timeout: 500 }),
  );
  await dialog.locator('.ipt').fill(text);
  await dialog.locator('.surebtn').click();
  await gone(dialog);
}

/** Chooses a picture or video from the album, after a tap that has asked for one. */
export async function pickPhoto(phone: TestPhone, name = '照片 2', source = '相 册'): Promise<void> {
  for (const step of [source, name, '完成']) await phone.top.getByRole('button', { name: step, exact: true }).click();
}

/** Adds a picture or video to the photos of a form. If the form has several places for photos, pass the right one. */
export async function addPhoto(phone: TestPhone, place: Frame | Locator, name?: string, source?: string): Promise<void> {
  const adder = place.locator('.photo-add');
  const photos = adder.locator('..').locator('.photo');
  const count = await photos.count();
  await tapAgain(adder);
  await pickPhoto(phone, name, source);
  await expect(photos).toHaveCount(count + 1);
}

/** Taps a button in the header or footer of the window in front. Without a name it must be the only one. */
export async function tapBar(phone: TestPhone, name?: string): Promise<void> {
  const window = await phone.page('base');
  await tapAgain(
    name ? window.locator('#header, #footer').getByText(name, { exact: true }) : window.locator('#header .rig-btn, #footer .btn'),
  );
}

/** Continues with the app at this time, as after a pause. The clock then stands still. */
export async function wakeUp(phone: TestPhone, time: string): Promise<void> {
  await phone.top.clock.setFixedTime(new Date(time));
  await phone.top.evaluate(() => window.phone!.events.raise('resume'));
}
