/*
 * Joins camera, microphone and network into one broadcast for a client. The lens paints the camera
 * onto a canvas, the canvas stream and the sound tracks form one MediaStream, and the sender
 * records and posts it. A single cleanup, registered with the client, stops all of these and
 * removes the view.
 */
import type { Live, LivePublisher } from '../../contract';
import type { Client } from '../../windows/client';
import { refusal } from '../permissions';
import { openLens, openMedia } from './lens';
import { createSender } from './sender';
import { showBelowFrames } from './view';

const pass = () => undefined;

export const publisherFor =
  (client: Client): Live['publisher'] =>
  async (options) => {
    if (typeof MediaRecorder === 'undefined' || !MediaRecorder.isTypeSupported('video/webm;codecs=vp8,opus'))
      return { ok: false, error: '这个浏览器不能直播' };
    // Both are needed even for `videoOnly` or `audioOnly`. A refused camera ends this before the
    // microphone is asked for.
    const refused = (await refusal('camera')) ?? (await refusal('microphone'));
    if (refused) return refused;

    const lens = openLens(options);
    // Null if the microphone can't be opened; the broadcast then goes on without sound.
    const sound = options.videoOnly ? null : await openMedia({ audio: true });
    const soundTracks = sound?.getAudioTracks() ?? [];
    const film = options.audioOnly ? [] : lens.canvas.captureStream(options.frameRate).getTracks();
    const sender = createSender(new MediaStream([...film, ...soundTracks]), options.targetBitRate);
    let view: HTMLElement | undefined;
    const close = client.onEnd(() => {
      sender.close();
      lens.close();
      for (const track of soundTracks) track.stop();
      view?.remove();
    });

    // The page may have closed while the browser asked for permission to use the camera.
    if (!client.alive) close();

    const publisher: LivePublisher = {
      preview: ({ rect }) =>
        client.answer(
          lens.look().then(() => {
            view?.remove();
            // If the page ended while the camera was opening, the cleanup has already run and
            // would not remove a new view.
            if (client.alive) view = showBelowFrames(client, rect, lens.canvas);
            return { ok: true };
          }),
        ),
      push: (url) =>
        client.answer(
          sender
            .push(url.replace(/^rtmp:/, 'http:'))
            .then((isTaken) => (isTaken ? { ok: true } : { ok: false, error: '服务器没有接收直播' })),
        ),
      switchCamera: lens.turn,
      setMute(muted) {
        // A disabled track delivers silence and can be enabled again; a stopped one could not.
        for (const track of soundTracks) track.enabled = !muted;
      },
      setFlash: pass,
      setAutoFocus: pass,
      setBeauty: pass,
      setBeautyLevel: pass,
      close,
    };
    return { ok: true, publisher };
  };
