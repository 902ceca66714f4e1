import { $, Brel, definePage, getPhotoOrVideo, loadImageUrl, VekApiUI, VekUploader } from 'core';
import { keepOpen } from '../changes';
import { covered } from '../covered';
import { oneAtATime } from '../oneAtATime';
import { type Media, openMedia, tile } from './tiles';

type Capture = Parameters<typeof getPhotoOrVideo>;
type Question = Parameters<typeof VekApiUI.confirmPop>[0];
type GoOn = string | ((failed: number) => Question);

const askToGoOn = (msg: string, cancelText = '取消', sureText = '继续提交'): Question => ({
  title: '提示',
  showHead: true,
  msg,
  cancelText,
  sureText,
});

interface MediaFieldOptions {
  /** What can be added: "pic" unless told otherwise. */
  takes?: Capture[2];
  /** Quality, size, and `sourceType: 'camera'` where the album doesn't count. */
  capture?: Exclude<Capture[0], (...args: any[]) => unknown>;
  /** How many fit; 9 unless told otherwise, `Infinity` for any number. */
  limit?: number;
  /** Said to who would add one more. Without it the tile for adding goes away at the limit. */
  full?: string;
  /** Seconds that a video may last. */
  longest?: number;
  /** Said of a longer one, where its wording is prescribed. */
  tooLong?: string;
  /** What the photos show, which tells the server's folder. Videos go to the attachments. */
  kind?: keyof typeof folders;
  /** What the record has already. */
  media?: Media[];
  /** Uploads each as soon as it is taken. One that fails is told and left out, so the field holds only what is stored. */
  uploadsAtOnce?: boolean;
  /** One was added or removed, or has gone up after all. */
  changed?: (count: number) => void;
}

export interface MediaField {
  count(): number;
  /**
   * Waits for what the phone still prepares or uploads at once: who saves meanwhile means that too. False when nothing came
   * of it, which the person was told: she decides whether to save without it.
   */
  settled(): Promise<boolean>;
  /** All in the order of the screen, as the phone has them: for a look at the record before it is saved. */
  shown(): Media[];
  /** Those that the server has, in the order of the screen. */
  stored(): Media[];
  /** For a page with questions of its own: uploads what the server lacks, marks what fails, and answers why it did. */
  send(): Promise<string | undefined>;
  /**
   * Uploads what the server doesn't have yet, and answers all in the order of the screen. When one fails it is marked and
   * the answer is undefined, unless the person says yes to `goOn`, a question whether to leave it out. A call while
   * another is under way is a second tap, and answers undefined too.
   */
  upload(goOn?: GoOn): Promise<Media[] | undefined>;
  /**
   * Uploads photos for a save that can do without those that fail: the person sends these again or goes on. `none` is said
   * where the record needs a photo and there is none. Undefined when the save can't go on.
   */
  uploadOrRetry(none?: string): Promise<Media[] | undefined>;
}

const folders = { style: '0', user: '10', vip: '12', attachment: '14' };

interface Entry extends Media {
  sending?: Promise<string | undefined>;
}

/**
 * Lets the person collect photos and videos in an element of the page:
 *
 *     const photos = mediaField('#photos', { takes: 'all' });
 *     const media = await photos.upload(); // when saving
 */
export function mediaField(at: string | Element | JQuery, options: MediaFieldOptions = {}): MediaField {
  const { takes = 'pic', capture, limit = 9, full, longest = Infinity, tooLong, kind = 'style', changed } = options;
  const hint = takes === 'all' ? '图片/视频' : takes === 'video' ? '视频' : '图片';
  const adder = $('<div class="photo-add" tap="" role="button">').attr({ 'aria-label': '添加', hint });
  $(at as HTMLElement)
    .addClass('photoes col4')
    .empty()
    .append(adder);
  /** In the order of the screen. */
  const entries = new Map<Entry, JQuery>();
  /** Whether something comes of what is being chosen. */
  let taking: Promise<boolean> | undefined;
  definePage({ openMedia });

  function recount(): void {
    adder.text(limit < Infinity ? `${entries.size}/${limit}` : '').toggleClass('dn', !full && entries.size >= limit);
  }

  function discard(entry: Entry): void {
    entries.get(entry)?.remove();
    entries.delete(entry);
    recount();
  }

  /** Like a field that somebody fills: what a record is read anew for isn't drawn over it. */
  function noteEntry(): void {
    adder[0]!.dispatchEvent(new Event('change', { bubbles: true }));
    changed?.(entries.size);
  }

  function remove(entry: Entry): void {
    discard(entry);
    noteEntry();
  }

  function add(entry: Entry): void {
    const element = $('<div>').html(tile(entry, kind)).children().insertBefore(adder);
    $('<i class="photo-del" tap="" role="button" aria-label="删除">')
      .on('click', () => remove(entry))
      .appendTo(element);
    element.on('click', () => void (entries.has(entry) && element.hasClass('failed') && retry(entry)));
    entries.set(entry, element);
    // A field may be made before the page has started, when nobody knows the file server yet.
    Brel.ready(() => loadImageUrl(element));
    recount();
  }

  /** Answers why it failed. While a tile is marked, a tap on it tries again instead of opening it. */
  async function transfer(entry: Entry): Promise<string | undefined> {
    const element = entries.get(entry)!.removeClass('failed').addClass('loading').attr('tap', '');
    let failure: string | undefined;
    const told = (isStored: boolean, reason: string) => (failure = isStored ? undefined : reason);
    const [sent] = await VekUploader.upload(entry.path, folders[entry.isVideo ? 'attachment' : kind], told);
    entry.stored = sent?.imgUrl ?? sent?.fileUrl;
    entry.sending = undefined;
    element
      .removeClass('loading')
      .toggleClass('failed', !sent)
      .attr('tap', sent ? 'openMedia' : '');
    return failure;
  }

  const send = async (entry: Entry) => (entry.stored || !entries.has(entry) ? undefined : (entry.sending ??= transfer(entry)));

  async function retry(entry: Entry): Promise<void> {
    const failure = await send(entry);
    if (failure) void VekApiUI.showToast(failure);
    else changed?.(entries.size);
  }

  async function take(): Promise<boolean> {
    const taken = await getPhotoOrVideo({ flag: 'all', ...capture }, null, takes);
    if (!taken) return false;
    if ((taken.duration ?? 0) > longest) {
      void VekApiUI.showToast(tooLong ?? `视频不能超过${longest}秒`);
      return false;
    }
    const entry = { path: taken.path, isVideo: taken.mediaType === 'video' };
    add(entry);
    const failure = options.uploadsAtOnce && (await send(entry));
    if (failure) {
      discard(entry);
      void VekApiUI.showToast(failure, 1000);
      return false;
    }
    noteEntry();
    return true;
  }

  adder.on(
    'click',
    oneAtATime(async () => {
      if (full && entries.size >= limit) return void VekApiUI.showToast(full, 1000);
      taking = take().finally(() => (taking = undefined));
      await taking;
    }),
  );
  for (const one of options.media ?? []) add({ stored: one.path, ...one });
  recount();

  const storedMedia = () =>
    [...entries.keys()].flatMap(({ stored, isVideo = false }) => (stored ? { path: stored, isVideo } : []));

  const settled = async (): Promise<boolean> => !taking || covered(keepOpen(() => taking!));

  async function sendAll(): Promise<string | undefined> {
    let failure: string | undefined;
    // Who left now would lose what she is about to save.
    for (const entry of entries.keys()) failure = (await keepOpen(() => send(entry))) ?? failure;
    VekApiUI.loader.hide(0);
    return failure;
  }

  async function uploadAll(goOn?: GoOn): Promise<Media[] | undefined> {
    if (!(await settled())) return undefined;
    const failure = await sendAll();
    const media = storedMedia();
    const failed = entries.size - media.length;
    if (!failed) return media;
    $(at as HTMLElement)
      .children('.failed')[0]
      ?.scrollIntoView({ block: 'nearest' });
    if (goOn) {
      const question = typeof goOn === 'string' ? askToGoOn(goOn) : goOn(failed);
      return (await VekApiUI.confirmPop(question)) ? media : undefined;
    }
    return void VekApiUI.showToast(`${failed}个文件上传失败：${failure}`);
  }

  async function uploadOrRetry(none?: string): Promise<Media[] | undefined> {
    if (!(await settled())) return undefined;
    const failure = await sendAll();
    if (none && !entries.size) return void VekApiUI.showToast(none);
    if (failure) await VekApiUI.showToast(failure, 1000);
    const media = storedMedia();
    if (!failure) return media;
    if (none && !media.length) {
      const tryAgain = askToGoOn('图片没有上传成功，请重新上传。', '取消', '重新上传');
      return (await VekApiUI.confirmPop(tryAgain)) ? uploadOrRetry(none) : undefined;
    }
    const goesOn = await VekApiUI.confirmPop(askToGoOn('有图片上传失败，是否继续提交？', '重新上传'));
    return goesOn ? media : goesOn === false ? uploadOrRetry(none) : undefined;
  }

  let isUploading = false;
  return {
    count: () => entries.size || Number(Boolean(taking)),
    settled,
    shown: () => [...entries.keys()].map(({ path, isVideo = false, stored = '' }) => ({ path, isVideo, stored })),
    stored: storedMedia,
    send: sendAll,
    uploadOrRetry,

    async upload(goOn) {
      if (isUploading) return undefined;
      isUploading = true;
      return uploadAll(goOn).finally(() => (isUploading = false));
    },
  };
}
