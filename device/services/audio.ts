import type { Audio } from '../contract';
import type { Client } from '../windows/client';
import { showable, writeFile } from '../files/files';

const refused = { ok: false as const, error: '麦克风不可用，或没有允许使用' };

/** Plays one sound and makes one recording at a time. Both stop when the page closes. */
export function audioFor(client: Client): Audio {
  let sound: HTMLAudioElement | null = null;
  let recording: { recorder: MediaRecorder; parts: Blob[]; start: number } | null = null;
  const quiet = () => {
    sound?.pause();
    sound = null;
  };
  // Stopping the tracks is what frees the microphone; stopping the recorder alone would leave it
  // in use.
  const release = () => recording?.recorder.stream.getTracks().forEach((track) => track.stop());
  client.onEnd(() => {
    quiet();
    release();
  });

  return {
    async play(path) {
      quiet();
      // The import above is of a type only, so this is the browser's own `Audio`.
      sound = new Audio(showable(path));
      // `play()` resolves when the sound starts, not when it ends.
      return sound.play().then(
        () => ({ ok: true as const }),
        () => ({ ok: false as const, error: '无法播放' }),
      );
    },
    stop: quiet,
    async record() {
      release();
      const stream = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => null);
      if (!stream) return refused;
      const recorder = new MediaRecorder(stream);
      recording = { recorder, parts: [], start: Date.now() };
      const { parts } = recording;
      recorder.addEventListener('dataavailable', ({ data }) => parts.push(data));
      recorder.start();
      return { ok: true };
    },
    async stopRecord() {
      if (!recording) return { ok: false, error: '没有正在进行的录音' };
      const { recorder, parts, start } = recording;
      // The recorder delivers its last data before the `stop` event, so the parts are complete
      // only after this wait.
      const stopped = new Promise((resolve) => recorder.addEventListener('stop', resolve, { once: true }));
      recorder.stop();
      await stopped;
      release();
      recording = null;
      const path = `cache://audio/${start}.webm`;
      await writeFile(path, new Blob(parts, { type: recorder.mimeType }));
      return { ok: true, path, duration: Math.round((Date.now() - start) / 1000) };
    },
  };
}
