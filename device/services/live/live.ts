/*
 * Binds publisher and player to one client, whose end closes what they opened.
 */
import type { Live } from '../../contract';
import type { Client } from '../../windows/client';
import { playerFor } from './player';
import { publisherFor } from './publisher';

export const liveFor = (client: Client): Live => ({ publisher: publisherFor(client), player: playerFor(client) });
