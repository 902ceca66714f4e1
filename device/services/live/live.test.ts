/*
 * Runs one whole broadcast through the phone: a page publishes, a second one watches, the network
 * fails and returns, and closing the windows must end both the stream and the recording. The
 * checks read the backoffice's stream entry for the server's side, and the player's decoding
 * counters and the open tracks for the phone's side.
 */
import { expect, test } from '../../../tools/testing';
import { browser } from '../../../tools/testing/browser';

// The browser's simulated camera beeps and shows a moving picture.
const args = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];
test.use({ launchOptions: { ...browser(), args } });

test('picture and sound reach who comes late, and go on after the network broke', async ({ phone }) => {
  test.setTimeout(120_000);
  const { db } = phone.backoffice;
  const [plan] = db.lives;
  const stream = () => db.liveStreams.get(plan!.id);
  await phone.top.addInitScript(() => {
    const { mediaDevices } = navigator;
    // An init script also runs in child frames. The count is kept in the top window alone, because
    // `filming` is read there.
    if (window !== window.top || !mediaDevices) return;
    const opened: MediaStreamTrack[] = [];
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wanted) => {
      const stream = await open(wanted);
      opened.push(...stream.getTracks());
      return stream;
    };
    // A stopped track turns from 'live' to 'ended', so the count falls to 0 only when camera and
    // microphone are both released.
    Object.assign(window, { filming: () => opened.filter(({ readyState }) => readyState === 'live').length });
  });
  const filming = () => phone.top.evaluate(() => (window as unknown as { filming(): number }).filming());
  const publisher = await phone.open('html/live/publish', { params: { live_info: { LIVE_ID: plan!.id } } });
  const pushed = publisher.evaluate(async (id) => {
    const options = { resolution: '1080P', bitRate: 800, targetBitRate: 800, minBitRate: 800, frameRate: 20 } as const;
    const looks = { quality: 'resolution', beauty: true, beautyMode: 'normal', orientation: 'portrait', camera: 'back' } as const;
    const made = await device.live!.publisher({ ...options, ...looks, videoOnly: false, audioOnly: false });
    if (!made.ok) return made;
    await made.publisher.preview({ rect: {} });
    const answer = await made.publisher.push(`rtmp://${location.host}/brellive/${id}`);
    made.publisher.switchCamera();
    return answer;
  }, plan!.id);
  expect(await pushed).toEqual({ ok: true });
  // The sender names opus only if the recording has a sound track.
  expect(stream()!.type).toContain('opus');

  // Another page of the same phone watches the stream, which makes no difference to the server.
  const heard = () =>
    phone.top.evaluate(() => {
      const video = document.querySelector<HTMLVideoElement & { webkitAudioDecodedByteCount: number }>('.live-view video');
      // The smaller count grows only if both sound and picture are decoded: 5000 bytes with 0
      // frames still gives 0.
      return video ? Math.min(video.webkitAudioDecodedByteCount, video.getVideoPlaybackQuality().totalVideoFrames) : 0;
    });
  const settings = { PLAY_DOMAIN_NAME: new URL(publisher.url()).host, URL_SIGN_KEY: db.liveSettings.signKey };
  await phone.top.evaluate(
    (live_info) => window.phone!.open({ name: 'viewer', url: 'widget://html/live/play.html', params: { live_info } }),
    { LIVE_ID: plan!.id, setting: settings },
  );
  await expect.poll(heard, { timeout: 30_000 }).toBeGreaterThan(10);

  // Kept for comparing identity: after the interruption the sender begins a new recording, which
  // must appear as another entry.
  const before = stream();
  await phone.network('lost');
  await expect.poll(() => before!.isOn, { timeout: 20_000 }).toBe(false);
  await phone.network('good');
  await expect.poll(() => stream() !== before && stream()!.isOn, { timeout: 30_000 }).toBe(true);

  // Shows that the devices stayed open, so that the 0 below means something.
  expect(await filming()).toBeGreaterThan(0);
  await phone.top.evaluate(() => window.phone!.windows.close('test'));
  await expect.poll(() => stream()!.isOn).toBe(false);
  await expect.poll(filming).toBe(0);
});
