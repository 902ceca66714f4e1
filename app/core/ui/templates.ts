import $ from 'jquery';
import { loadCss, loadScript, pagePath } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { readFile } from './files';
import { pageFile } from './windows';

/** A template from a file, with its styles and functions. */
interface TemplateRecord {
  name: string;
  tmpl?: string;
  /** The template for a single item. */
  tmpl_item?: string;
  css?: string;
  /** Return the values of the "cb:" fields in the two templates. */
  callback?: (...args: any[]) => any;
  itemCallback?: (...args: any[]) => any;
  [member: string]: any;
}

interface TemplateOptions {
  /** The address of the file. If it is missing or there is no such file, the file `name` in "html/templates" is used. */
  file?: string;
  name?: string;
  /** The class of the template in its file; by default the same as `name`. */
  tmpl?: string;
  tmpl_item?: string;
  tmpl_css?: string;
  /** The names of the two callbacks in the template's script, if it has several. */
  tmpl_callback?: string;
  tmpl_item_callback?: string;
  callback?: (record: TemplateRecord) => void;
  onTemplateReady?: (record: TemplateRecord) => void;
}

const functions: Record<string, Record<string, any>> = {};
const records = new Map<string, Promise<TemplateRecord>>();
/** The templates whose styles and script have been loaded or are loading. */
const installed = new Map<string, Promise<void>>();

/** Adds functions to a template. Called by the script beside the template's file: "header.ts" beside "header.html". */
export function defineTemplate(tmpl: string, members: Record<string, any>): void {
  functions[tmpl] = { ...functions[tmpl], ...members };
}

/** Loads the script and the style sheet beside a template file, with their add-ons. */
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
    // Even an empty style element would make the browser calculate all styles of the page again.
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
 * Reads a template from a file; undefined when there is no such file. The first call also loads the template's styles
 * and script into the page.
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
 * The text of a template file; empty when there is none. `path` is the file's address, or its name in the "template"
 * folder beside the page or in "html/templates".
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

/** The markup of a template in the page. If the edition has its own variant, that is used. */
export function getTemplateByID(id: string, callback?: (text: string) => void): string {
  const { channel } = VekApi.appConfig();
  const element = document.getElementById(`${id}_${channel || ''}`) ?? document.getElementById(id);
  const text = element?.innerHTML ?? '';
  callback?.(text);
  return text;
}
