/*
 * Builds a minimal HTML page from a title and paragraphs and sends it, with each text escaped on
 * its way in.
 */
import type { ServerResponse } from 'node:http';
import { send } from '../server/http';

/**
 * The ampersand goes first; otherwise `<` would become `&lt;` and then `&amp;lt;`.
 */
const escape = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;');

/** A plain page that stands for a page of another system. */
export const sendPage = (response: ServerResponse, title: string, ...paragraphs: string[]): void =>
  send(
    response,
    'text/html; charset=utf-8',
    `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width">
<title>${escape(title)}</title><body style="font: 16px/1.8 sans-serif; padding: 24px"><h1>${escape(title)}</h1>${paragraphs
      .map((text) => `<p>${escape(text)}</p>`)
      .join('')}`,
  );
