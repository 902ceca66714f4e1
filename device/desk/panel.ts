/*
 * Builds the controls beside the simulated phone, with which a person changes what surrounds the
 * app, such as the user, the position or the network. fillPanel loads the demo data and the page
 * names side by side, gives the data to the section builders and leaves out the sections that come
 * back null. The controls call straight into the services or write to the stores. Signing in and
 * changing the edition load the whole page anew.
 */
import type { Demo } from './demo';
import { loadDemo } from './demo';
import { $, h } from '../screen/dom';
import { edition } from '../app/edition';
import { network, setNetwork, type Network } from '../network/quality';
import { secrets } from '../storage/secrets';
import { hold } from '../services/codes';
import { setWhereabouts, whereabouts, type Whereabouts } from '../services/location';
import { knownPlaces } from '../services/places';
import { receive } from '../services/push';
import { memory, store } from '../storage/store';
import { openWindow } from '../windows/windows';

const section = (title: string, ...content: (Node | null)[]) => h('section', {}, h('h2', {}, title), ...content);

/**
 * The handler finds the value by the position of the chosen option, so values can be objects and
 * two options may share a name.
 */
function choice<T>(label: string, options: { name: string; value: T }[], chosen: T, choose: (value: T) => void): HTMLElement {
  const select = h(
    'select',
    { 'aria-label': label, onchange: () => choose(options[select.selectedIndex].value) },
    ...options.map(({ name }) => h('option', {}, name)),
  );
  // Compared as JSON, because a place can be equal without being the same object; the order of its
  // keys counts. A value that isn't among the options gives -1, which leaves nothing selected.
  select.selectedIndex = options.findIndex(({ value }) => JSON.stringify(value) === JSON.stringify(chosen));
  return select;
}

function form(submit: () => void, ...content: Node[]): HTMLElement {
  return h(
    'form',
    {
      onsubmit: (event: Event) => {
        // Otherwise the browser would load a new page on submitting and the running app would be
        // lost.
        event.preventDefault();
        submit();
      },
    },
    ...content,
  );
}

/**
 * Adds to what is already stored: keys that this user doesn't have keep their former values. Each
 * secret is awaited, so the reload can't cut off the writing and the app starts with all of them.
 */
async function signIn(user: Demo['users'][number]): Promise<void> {
  for (const [key, text] of Object.entries(user.store)) store.set(key, text);
  for (const [name, secret] of Object.entries(user.secrets ?? {})) await secrets.set(name, secret);
  location.reload();
}

function people({ users, editions }: Demo): Node | null {
  if (!users.length && editions.length < 2) return null;
  const buttons = users.map((user) =>
    h(
      'button',
      { type: 'button', className: 'row', onclick: () => signIn(user) },
      h('strong', {}, user.name),
      h('span', {}, user.note ?? ''),
    ),
  );
  // The code 'base' leads to the bare address, any other code to an address with ?edition= and the
  // code.
  const others = editions.map(({ code, name }) => ({ name, value: code }));
  return section(
    '用户与版本',
    ...buttons,
    editions.length > 1
      ? choice('版本', others, edition, (code) => location.assign(code === 'base' ? '/' : `/?edition=${code}`))
      : null,
  );
}

function codes({ codes: samples }: Demo): Node {
  const input = h('input', { placeholder: '条码或二维码的内容', 'aria-label': '条码内容' });
  return section(
    '扫码',
    form(() => input.value && hold(input.value.trim()), input, h('button', {}, '放到镜头前')),
    h(
      'div',
      { className: 'chips' },
      ...samples.map(({ name, code }) => h('button', { type: 'button', title: code, onclick: () => hold(code) }, name)),
    ),
  );
}

function position({ places }: Demo): Node {
  const options: { name: string; value: Whereabouts }[] = [
    ...[...places, ...knownPlaces].map((place) => ({ name: place.name, value: place })),
    { name: '这台电脑的真实位置', value: 'real' },
    { name: '无法定位', value: 'none' },
  ];
  return section('位置', choice('位置', options, whereabouts(), setWhereabouts));
}

function message(): Node {
  const title = h('input', { value: '新消息', 'aria-label': '标题' });
  const text = h('input', { placeholder: '内容', 'aria-label': '内容' });
  const kind = h('input', { placeholder: 'ref_type', 'aria-label': 'ref_type', className: 'half' });
  const id = h('input', { placeholder: 'ref_id', 'aria-label': 'ref_id', className: 'half' });
  // The fields are read at the moment of sending and aren't emptied, so the same message can be
  // sent again.
  const send = () => receive({ title: title.value, text: text.value, extra: { ref_type: kind.value, ref_id: id.value } });
  return section('推送消息', form(send, title, text, kind, id, h('button', {}, '发送')));
}

function conditions(): Node {
  const speeds: { name: string; value: Network }[] = [
    { name: '正常', value: 'good' },
    { name: '很慢', value: 'slow' },
    { name: '断开', value: 'lost' },
  ];
  const wechat = h('input', {
    type: 'checkbox',
    checked: memory.get('wechat') !== 'missing',
    // The box is ticked for anything but 'missing', so it is also ticked before it has first been
    // used.
    onchange: () => memory.set('wechat', wechat.checked ? 'there' : 'missing'),
  });
  return section(
    '手机',
    h('label', {}, '网络', choice('网络', speeds, network(), setNetwork)),
    h('label', {}, '已安装微信', wechat),
  );
}

/** A field that opens any page alone, with the parameters that it would usually get. Some pages can't be reached by tapping. */
async function pages(): Promise<Node | null> {
  const answer = await fetch(`/pages?edition=${edition}`).catch(() => null);
  // Without an answer only this section is left out; the rest of the panel still appears.
  if (!answer?.ok) return null;
  const names: string[] = await answer.json();
  const input = h('input', { placeholder: '名称或地址', 'aria-label': '页面' });
  // The list property of an input is read-only, so the link to the datalist below has to be set as
  // an attribute.
  input.setAttribute('list', 'pages');
  const open = async () => {
    // Text that is only half typed, or no name from the list, does nothing.
    if (!names.includes(input.value)) return;
    const query = new URLSearchParams({ edition, page: input.value });
    // The time gives each opening a window name of its own. The answer is spread after it, so a
    // name from the server would win.
    openWindow({ name: `page_${Date.now()}`, ...(await (await fetch(`/pages?${query}`)).json()) });
  };
  const options = h('datalist', { id: 'pages' }, ...names.map((value) => h('option', { value })));
  return section('页面', form(open, input, options, h('button', {}, '打开')));
}

/**
 * Fills the side panel with everything that can happen to a real phone from outside. The panel is filled after the app
 * has started, and only if there is room for it.
 */
export async function fillPanel(): Promise<void> {
  const [demo, openings] = await Promise.all([loadDemo(edition), pages()]);
  $('#panel').append(
    h('h1', {}, '模拟'),
    ...[people(demo), codes(demo), position(demo), message(), conditions(), openings].filter((one) => one !== null),
  );
}
