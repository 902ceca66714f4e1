const cluster = 0x1f43b675;
const segment = 0x18538067;
/** Bytes. What has no key frame for so long is no live film. */
const longestCluster = 2 ** 25;

/** The element that begins here; undefined while its id and size have not come in whole. */
function elementAt(film: Buffer, at: number): { id: number; content: number; end: number } | undefined {
  // The zeros before the first 1 tell how long a number is.
  const lengthAt = (place: number) => Math.clz32(film[place]!) - 23;
  if (at >= film.length) return undefined;
  const sizeAt = at + lengthAt(at);
  if (sizeAt - at > 4) throw new Error('No WebM');
  if (sizeAt >= film.length) return undefined;
  const content = sizeAt + lengthAt(sizeAt);
  if (content > film.length) return undefined;
  const [first, ...others] = film.subarray(sizeAt, content);
  const size = others.reduce((sum, byte) => sum * 256 + byte, first! & (0xff >> (content - sizeAt)));
  return { id: film.readUIntBE(at, sizeAt - at), content, end: content + size };
}

/**
 * Follows a WebM film as it comes in and keeps what somebody needs who joins late: its head, which describes the tracks,
 * and all since the latest cluster began. A cluster begins with a key frame.
 */
export class WebmTail {
  private head = Buffer.alloc(0);
  private latest = Buffer.alloc(0);
  /** Where in `latest` the next element begins: beyond its end while one is still coming in. */
  private next = 0;

  add(piece: Buffer): void {
    this.latest = Buffer.concat([this.latest, piece]);
    for (let element; (element = elementAt(this.latest, this.next));) {
      const { id, content, end } = element;
      if (id === cluster) {
        if (!this.head.length) this.head = this.latest.subarray(0, this.next);
        this.latest = this.latest.subarray(this.next);
        this.next = content - this.next;
      } else {
        // A live film's segment and clusters don't know how long they will be: what they hold comes one by one.
        this.next = id === segment ? content : end;
      }
    }
    if (this.latest.length > longestCluster) throw new Error('No live film');
  }

  /** The film as it begins for who joins now. */
  joined = (): Buffer => Buffer.concat([this.head, this.latest]);
}
