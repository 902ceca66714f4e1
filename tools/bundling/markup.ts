import { readFileSync } from 'node:fs';

const searchBar = /<search-bar(?: class="([^"]*)")?([^>]*)>([^]*?)<\/search-bar>/g;

/**
 * Reads a markup file and replaces its search bars by their full markup. Pages write
 * `<search-bar class="sticky" placeholder="款号">`, with the buttons beside the input inside. All other attributes go to
 * the input.
 */
export const readMarkup = (file: string): string =>
  readFileSync(file, 'utf8').replace(
    searchBar,
    (_, classes: string | undefined, attributes: string, buttons: string) => `<div class="input-con ${classes ?? ''}">
  <div class="input-con-main">
    <div class="ipt-panel"><input class="ipt" enterkeyhint="search"${attributes}></div>
    <i class="search-ico" aria-label="搜索"></i><i class="delete-ico" aria-label="清空"></i>${buttons}
  </div>
</div>`,
  );
