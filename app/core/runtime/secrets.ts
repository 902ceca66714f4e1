/** The names of fields with secrets, in a record, a query or a header. */
const secret =
  'pass(?:word|wd)?|pwd|token|secret|session_?key|sign_?key|api_?key|app_?code|validate_?code|auth_?code|chk_?code|verify_?code|identify_?code|yzm|authorization|cookie|密码';

export const isSecret = (name: string): boolean => new RegExp(secret, 'i').test(name);

// Without a lookbehind, which iPhones before iOS 16.4 can't read.
const secretValue = new RegExp(
  `((?:${secret})\\w*(\\\\*["'])?\\s*[:=：]\\s*)` + // the name
    `(?:(\\\\*["'])(?:.*?[^\\\\])??\\3|(?:bearer |basic )?[^\\s&,;}\\])"']+)`, // the value, in quotes or bare
  'gi',
);

/** Removes secrets from a text for a log. Logs leave the phone, and their readers must not be able to log in with them. */
export const withoutSecrets = (text: string): string => text.replace(secretValue, '$1***');
