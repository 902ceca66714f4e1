import { $, VekApiUI } from 'core';
import { richText } from 'kit';

function follow({ currentTarget }: JQuery.ClickEvent): false {
  const address: string = currentTarget.getAttribute('href');
  if (/^https?:\/\//i.test(address)) VekApiUI.openWindow('base', address, { content: address, keyBackCall: false });
  return false;
}

/** Shows what head office has written about goods, or hides the place if there is nothing. Only links into the web work. */
export function showDescription(at: string | JQuery, source: string, encoding?: 'entities'): void {
  $(at as string)
    .toggleClass('dn', !source)
    .html(richText(source, encoding))
    .off('click')
    .on('click', 'a[href]', follow);
}
