import $ from 'jquery';
import { loadCss, loadScript, pagePath } from '../runtime/start';
import { VekApi } from '../runtime/VekApi';
import { readFile } from './files';
import { pageFile } from './windows';

/** One template of a file with what belongs to it. */
export interface TemplateRecord {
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
  callback?: (record: TemplateRecord) => void;
  onTemplateReady?: (record: TemplateRecord) => void;
}

const functions: Record<string, Record<string, any>> = {};
const templates = new Map<string, Promise<TemplateRecord>>();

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
  return new Promise((resolve) => loadScript(names.map((one) => `${folder ?? ''}script/${one}.js`), resolve));
}

async function load(address: string, content: string, options: TemplateOptions & { tmpl: string }): Promise<TemplateRecord> {
  const { tmpl, tmpl_css = tmpl, tmpl_item = `${tmpl}_item` } = options;
  const file = new DOMParser().parseFromString(content, 'text/html');
  const part = (kind: string, name: string) => file.querySelector(`${kind}.${CSS.escape(name)}`)?.innerHTML;
  const shared = [...file.querySelectorAll('style[name="globalInit"]')]
    .filter(({ className }) => !className || className === tmpl)
    .map((style) => style.innerHTML);
  const css = part('style:not([name])', tmpl_css);
  $('<style>').text([...shared, css].join('\n')).appendTo(document.head);
  await loadBeside(address);
  return { name: tmpl, tmpl: part('[t-type="tmpl"]', tmpl), tmpl_item: part('[t-type="tmpl"]', tmpl_item), css, ...functions[tmpl] };
}

/**
 * Takes a template from a file: undefined when there is no such file. Its style and its script come into the page with
 * the first call.
 */
export async function getTemplates(
  wanted: string | TemplateOptions, family?: string | null, callback?: TemplateOptions['callback'],
): Promise<TemplateRecord | undefined> {
  const options = typeof wanted === 'string' ? { name: wanted, tmpl: family || wanted, callback } : wanted;
  const { file, name } = options;
  const tmpl = options.tmpl || name || '';
  for (const address of [file, name && `html/templates/${name.replace(/^\//, '')}`]) {
    const content = address && readFile(pageFile(address));
    if (!content) continue;
    const key = `${address} ${tmpl}`;
    if (!templates.has(key)) templates.set(key, load(address, content, { ...options, tmpl }));
    const record = await templates.get(key)!;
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
