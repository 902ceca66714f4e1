/*
 * Passes log texts through `withoutSecrets`: JSON, escaped JSON, queries, headers and Chinese text
 * must lose the secret but keep the user's name.
 */
import { expect, test } from '@playwright/test';
import { withoutSecrets } from './secrets';

test('a log keeps what happened and loses what would let its reader in', () => {
  for (const text of [
    '{"PASSWORD":"geheim","USER":"anna"}',
    '{"newPassword": "ge\\"heim, }", "USER":"anna"}',
    '{"body":"{\\"SESSIONKEY\\":\\"geheim\\",\\"USER\\":\\"anna\\"}"}',
    'POST /login?user=anna&password=geheim&x=1 anna',
    'headers: { token: geheim, user: anna }',
    'Authorization: Bearer geheim\nuser anna',
    "{'access_token': 'geheim heim', 'user': 'anna'}",
    '密码：geheim 用户 anna',
    'signKey=geheim;anna',
    '{"v1":{"validateCode":"geheim","user":"anna"}}',
  ]) {
    const kept = withoutSecrets(text);
    // Looks for 'heim', not 'geheim', to catch values cut off at an escaped quote or a space.
    expect.soft(kept).not.toContain('heim');
    expect.soft(kept).toContain('anna');
  }
  // 'pass' in a path isn't followed by a colon or equals sign, so nothing is replaced.
  const harmless = 'TypeError: Cannot read properties of undefined (reading "name") at html/pass/list.js:12:5';
  expect(withoutSecrets(harmless)).toBe(harmless);
});
