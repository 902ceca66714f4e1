/** What names a secret, in a record, a query or a header. */
const secret =
  'pass(?:word|wd)?|pwd|token|secret|session_?key|sign_?key|api_?key|app_?code|validate_?code|auth_?code|chk_?code|verify_?code|identify_?code|yzm|authorization|cookie|密码';

export const isSecret = (name: string): boolean => new RegExp(secret, 'i').test(name);

const secretValue = new RegExp(
  `((?:${secret})\\w*(\\\\*["'])?\\s*[:=：]\\s*)` + // the name
    `(?:(\\\\*["']).*?(?<!\\\\)\\3|(?:bearer |basic )?[^\\s&,;}\\])"']+)`, // the value, in quotes or bare
  'gi',
);

/** A log leaves the phone, so it goes without what would let its reader in. */
export const withoutSecrets = (text: string): string => text.replace(secretValue, '$1***');
