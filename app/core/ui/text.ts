const references: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** A text as markup that shows just that text. */
export const escapeHtml = (text: unknown): string => String(text ?? '').replace(/[&<>"']/g, (sign) => references[sign]);
