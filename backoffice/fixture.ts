import { test as base } from '@playwright/test';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { createBackoffice, type Backoffice } from '.';

export { expect } from '@playwright/test';

export type Fields = Record<string, string>;

export interface Office extends Backoffice {
  origin: string;
  logged: string[];
  /** Posts to the back office as the app does, with the session of this user. */
  post(path: string, body: Fields | FormData | string, user?: string): Promise<any>;
}

/** A back office of its own for each test, without a phone. */
export const test = base.extend<{ office: Office }>({
  // oxlint-disable-next-line no-empty-pattern -- the runner reads from the pattern what a fixture needs: nothing
  office: async ({}, use) => {
    const logged: string[] = [];
    const backoffice = createBackoffice({ log: (text) => logged.push(text) });
    const server = createServer(async (request, response) => {
      if (!(await backoffice.handle(request, response))) response.writeHead(404).end();
    });
    await new Promise<void>((done) => server.listen(0, done));
    const origin = `http://localhost:${(server.address() as AddressInfo).port}`;
    await use({
      ...backoffice,
      origin,
      logged,
      async post(path, body, user) {
        const headers: Fields = user ? { SessionKey: backoffice.signIn(user).SESSIONKEY } : {};
        if (typeof body === 'string') headers['Content-Type'] = 'application/x-www-form-urlencoded';
        const content = typeof body === 'string' || body instanceof FormData ? body : new URLSearchParams(body);
        return (await fetch(`${origin}/mobile${path}`, { method: 'POST', body: content, headers })).json();
      },
    });
    server.closeAllConnections();
    server.close();
  },
});
