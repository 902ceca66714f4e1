/** What somebody has typed as the HTML of a page that shows it: it reads there as it was typed. */
export const typedAsHtml = (text: string): string =>
  text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;').replace(/\r?\n/g, '<br>');
