const cluster = 0x1f43b675;
const segment = 0x18538067;
/** With more video between two key frames this can't be a live stream. */
const largestClusterBytes = 2 ** 25;

/** The element that begins at `at`; undefined until its id and its size have arrived completely. */
function elementAt(film: Buffer, at: number): { id: number; content: number; end: number } | undefined {
  // The number of leading zero bits tells how many bytes a number has.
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
 * Follows a live WebM stream, and keeps what a viewer needs who joins late: the head, which describes the tracks, and everything
 * since the latest cluster began. A cluster begins with a key frame.
 */
export class WebmTail {
  private head = Buffer.alloc(0);
  private latest = Buffer.alloc(0);
  /** Where in `latest` the next element begins. It lies beyond the end of `latest` while an element is still arriving. */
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
        // In a live stream, segments and clusters don't say how long they are, so their contents are read element by element.
        this.next = id === segment ? content : end;
      }
    }
    if (this.latest.length > largestClusterBytes) throw new Error('No live film');
  }

  /** The beginning of the stream for a viewer who joins now. */
  joined = (): Buffer => Buffer.concat([this.head, this.latest]);
}
