import $ from 'jquery';
import { loadCss, loadScript, pagePath } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { readFile } from './files';
import { pageFile } from './windows';

/** One template of a file with what belongs to it. */
interface TemplateRecord {
  name: string;
  tmpl?: string;
  /** The template of one item. */
  tmpl_item?: string;
  css?: string;
  /** Answer the "cb:" fields of the two templates. */
  callback?: (...args: any[]) => any;
  itemCallback?: (...args: any[]) => any;
  [member: string]: any;
}

interface TemplateOptions {
  /** Address of the file. Without one, or without such a file, it is `name` in "html/templates". */
  file?: string;
  name?: string;
  /** The class of the wanted template in its file: `name` unless given. */
  tmpl?: string;
  tmpl_item?: string;
  tmpl_css?: string;
  /** The names under which the template's script gives the two callbacks, where it has several. */
  tmpl_callback?: string;
  tmpl_item_callback?: string;
  callback?: (record: TemplateRecord) => void;
  onTemplateReady?: (record: TemplateRecord) => void;
}

const functions: Record<string, Record<string, any>> = {};
const records = new Map<string, Promise<TemplateRecord>>();
/** The templates whose styles and script are in the page, or on their way. */
const installed = new Map<string, Promise<void>>();

/** Gives a template its functions, from the script beside its file: "header.ts" beside "header.html". */
export function defineTemplate(tmpl: string, members: Record<string, any>): void {
  functions[tmpl] = { ...functions[tmpl], ...members };
}

/** The script and the style sheet beside a template file, with their add-ons, are loaded with its first template. */
function loadBeside(address: string): Promise<void> {
  const { channel } = VekApi.appConfig();
  const [, folder, name] = /^(?:\w+:\/\/(?:widget\/)?)?\/?(.*\/)?(.*?)(?:\.html)?$/.exec(address)!;
  const names = channel ? [name, `${name}_${channel}`] : [name];
  loadCss(names.map((one) => `${folder ?? ''}css/${one}.css`));
  return new Promise((resolve) =>
    loadScript(
      names.map((one) => `${folder ?? ''}script/${one}.js`),
      resolve,
    ),
  );
}

type Names = Required<Pick<TemplateOptions, 'tmpl' | 'tmpl_css' | 'tmpl_item' | 'tmpl_callback' | 'tmpl_item_callback'>>;

const option = (options: TemplateOptions, key: keyof Names | 'file' | 'name'): string => {
  const value = Vek.getVal(options, key, '1');
  return typeof value === 'string' ? value : '';
};

function namesOf(options: TemplateOptions): Names {
  const tmpl = option(options, 'tmpl') || option(options, 'name');
  const tmpl_item = option(options, 'tmpl_item') || `${tmpl}_item`;
  return {
    tmpl,
    tmpl_item,
    tmpl_css: option(options, 'tmpl_css') || tmpl,
    tmpl_callback: option(options, 'tmpl_callback') || `${tmpl}_callback`,
    tmpl_item_callback: option(options, 'tmpl_item_callback') || `${tmpl_item}_callback`,
  };
}

async function load(address: string, content: string, names: Names): Promise<TemplateRecord> {
  const file = new DOMParser().parseFromString(content, 'text/html');
  const part = (kind: string, name: string) =>
    [...file.querySelectorAll(kind)].find(({ classList }) => classList.contains(name))?.innerHTML;
  const css = part('style:not([name])', names.tmpl_css);
  const key = `${address} ${names.tmpl} ${names.tmpl_css}`;
  if (!installed.has(key)) {
    const shared = [...file.querySelectorAll('style[name="globalInit"]')]
      .filter(({ className }) => !className || className === names.tmpl)
      .map((style) => style.innerHTML);
    const styles = [...shared, css].join('\n').trim();
    // Even an empty one makes the browser work out the whole page's styles anew.
    if (styles) $('<style>').text(styles).appendTo(document.head);
    installed.set(key, loadBeside(address));
  }
  await installed.get(key);
  const members = functions[names.tmpl] ?? {};
  return {
    name: names.tmpl,
    css,
    tmpl: part('[t-type="tmpl"]', names.tmpl),
    tmpl_item: part('[t-type="tmpl"]', names.tmpl_item),
    ...members,
    callback: members[names.tmpl_callback] ?? members.callback,
    itemCallback: members[names.tmpl_item_callback] ?? members.itemCallback,
  };
}

/**
 * Takes a template from a file: undefined when there is no such file. Its style and its script come into the page with
 * the first call.
 */
export async function getTemplates(
  wanted: string | TemplateOptions,
  family?: string | null,
  callback?: TemplateOptions['callback'],
): Promise<TemplateRecord | undefined> {
  const options = typeof wanted === 'string' ? { name: wanted, tmpl: family || wanted, callback } : wanted;
  const [file, name, names] = [option(options, 'file'), option(options, 'name'), namesOf(options)];
  for (const address of [file, name && `html/templates/${name.replace(/^\//, '')}`]) {
    const content = address && readFile(pageFile(address));
    if (!content) continue;
    const key = JSON.stringify([address, names]);
    if (!records.has(key)) records.set(key, load(address, content, names));
    const record = await records.get(key)!;
    options.callback?.(record);
    options.onTemplateReady?.(record);
    return record;
  }
  return undefined;
}

/**
 * The text of a template file, by its address or by its name in the "template" folder beside the page or in
 * "html/templates"; empty when there is none.
 */
export function readTemplateFile(path: string, callback?: (text: string) => void): string {
  const name = (path || '').replace(/^\//, '');
  const beside = `${pagePath.slice(0, pagePath.lastIndexOf('/') + 1)}template/${name}`;
  const places = name ? [path, beside, `html/templates/${name}`] : [];
  let text = '';
  for (const place of places) text ||= readFile(pageFile(place));
  callback?.(text);
  return text;
}

/** The markup of a template in the page, the edition's where it has one. */
export function getTemplateByID(id: string, callback?: (text: string) => void): string {
  const { channel } = VekApi.appConfig();
  const element = document.getElementById(`${id}_${channel || ''}`) ?? document.getElementById(id);
  const text = element?.innerHTML ?? '';
  callback?.(text);
  return text;
}
