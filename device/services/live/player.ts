import type { Live } from '../../contract';
import { showable } from '../../files/files';
import { h } from '../../screen/dom';
import type { Client } from '../../windows/client';
import { showBelowFrames } from './view';
import { openStream } from './stream';

/** Whether an address is that of a live stream. The server sends it to a browser as WebM. All other addresses are files. */
const isStream = (url: string) => /\.flv(\?|$)/.test(url);

/** A browser allows sound only after the user has tapped in the page. Until then the video plays without sound. */
async function start(video: HTMLVideoElement): Promise<void> {
  await video.play().catch((error: DOMException) => {
    if (error.name !== 'NotAllowedError') throw error;
    video.muted = true;
    return video.play();
  });
}

export const playerFor =
  (client: Client): Live['player'] =>
  ({ rect }, listener) => {
    const video = h('video', { playsInline: true });
    const view = showBelowFrames(client, rect, video);
    let playing = new AbortController();

    function stop(): void {
      playing.abort();
      // Removes the picture, so that the page below is visible.
      video.removeAttribute('src');
      video.load();
    }
    const tell = (state: 'playing' | 'stopped' | 'failed') => client.call(listener, state);
    video.addEventListener('playing', () => tell('playing'));
    // After the end of a recording its last picture stays.
    video.addEventListener('ended', () => tell('stopped'));
    const close = client.onEnd(() => {
      stop();
      view.remove();
    });

    async function play(url: string) {
      stop();
      const { signal } = (playing = new AbortController());
      const end = (state: 'stopped' | 'failed') => {
        if (signal.aborted) return;
        stop();
        tell(state);
      };
      try {
        if (isStream(url)) await openStream(video, url, signal, end);
        else video.src = showable(url);
        await start(video);
        // The video may also fail later, while it is playing.
        video.onerror = () => end('failed');
        return { ok: true as const };
      } catch {
        const cancelled = signal.aborted;
        end('failed');
        return { ok: false as const, error: '无法播放', cancelled };
      }
    }

    return {
      play: (url) => client.answer(play(url)),
      pause: () => video.pause(),
      resume: () => void start(video).catch(() => undefined),
      stop,
      setMute: (muted) => void (video.muted = muted),
      setVolume: (volume) => void (video.volume = Math.min(Math.max(volume / 100, 0), 1)),
      close,
    };
  };
