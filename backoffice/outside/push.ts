import type { IncomingMessage, ServerResponse } from 'node:http';

interface PushMessage {
  title: string;
  text: string;
  extra?: Record<string, unknown>;
}

/** Plays the push service. Phones listen at `GET /push?alias=&tags=`, and get a server-sent event for each message. */
export function createPush() {
  const phones = new Set<{ names: string[]; response: ServerResponse }>();

  return {
    listen(request: IncomingMessage, response: ServerResponse, address: URL): void {
      const names = ['alias', 'tags'].flatMap((name) => (address.searchParams.get(name) ?? '').split(',')).filter(Boolean);
      response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' }).write(':\n\n');
      const phone = { names, response };
      phones.add(phone);
      request.on('close', () => phones.delete(phone));
    },

    /** Sends a message to every phone that listens under this alias or tag, and returns the number of these phones. */
    send(to: string, message: PushMessage): number {
      const reached = [...phones].filter((phone) => phone.names.includes(to));
      for (const { response } of reached) response.write(`data: ${JSON.stringify({ extra: {}, ...message })}\n\n`);
      return reached.length;
    },
  };
}
