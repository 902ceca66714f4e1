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
  /** What the user can add; "pic" by default. */
  takes?: Capture[2];
  /** Options for taking photos: quality, size, and `sourceType: 'camera'` where photos from the album aren't allowed. */
  capture?: Exclude<Capture[0], (...args: any[]) => unknown>;
  /** The largest number of photos and videos; 9 by default, `Infinity` for no limit. */
  limit?: number;
  /** The toast for a user who wants to add more than `limit`. Without it the tile for adding disappears at the limit. */
  full?: string;
  /** The longest duration of a video, in seconds. */
  longest?: number;
  /** The toast for a video that is too long, where its wording is prescribed. */
  tooLong?: string;
  /** What the photos show, which decides their folder on the server. Videos always go to the attachments. */
  kind?: keyof typeof folders;
  /** The photos and videos that the record already has. */
  media?: Media[];
  /**
   * Uploads each photo as soon as it is taken. If an upload fails the user is told and the photo is removed, so the
   * field holds only stored photos.
   */
  uploadsAtOnce?: boolean;
  /** Called when a photo or video was added or removed, or was uploaded at a second try. */
  changed?: (count: number) => void;
}

export interface MediaField {
  count(): number;
  /**
   * Waits for photos that the phone still prepares, or uploads at once, because a save in the meantime should include
   * them. False when one of them failed: the user has been told, and decides whether to save without it.
   */
  settled(): Promise<boolean>;
  /**
   * All photos and videos in the order of the screen, also those that are only on the phone: for a preview before the
   * record is saved.
   */
  shown(): Media[];
  /** The photos and videos that are stored on the server, in the order of the screen. */
  stored(): Media[];
  /**
   * For a page that asks its own questions after a failure: uploads the files that the server lacks, marks those that
   * fail, and answers the reason.
   */
  send(): Promise<string | undefined>;
  /**
   * Uploads the files that the server lacks, and answers all files in the order of the screen. If one fails, it is
   * marked and the answer is undefined, unless the user says yes to `goOn`, the question whether to leave the file out.
   * A call during an upload counts as a second tap and answers undefined too.
   */
  upload(goOn?: GoOn): Promise<Media[] | undefined>;
  /**
   * Uploads photos for a save that can do without those that fail: the user chooses whether to send these again or to
   * go on. If the record needs a photo, `none` is the toast when there is none. Undefined when the save can't go on.
   */
  uploadOrRetry(none?: string): Promise<Media[] | undefined>;
}

const folders = { style: '0', user: '10', vip: '12', attachment: '14' };

interface Entry extends Media {
  sending?: Promise<string | undefined>;
}

/**
 * Lets the user collect photos and videos in an element of the page:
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
  /** The files with their tiles, in the order of the screen. */
  const entries = new Map<Entry, JQuery>();
  /** Whether the photos that are being chosen were added; undefined while none are. */
  let taking: Promise<boolean> | undefined;
  definePage({ openMedia, removeMedia: (remove: () => void) => remove() });

  function recount(): void {
    adder.text(limit < Infinity ? `${entries.size}/${limit}` : '').toggleClass('dn', !full && entries.size >= limit);
  }

  function discard(entry: Entry): void {
    entries.get(entry)?.remove();
    entries.delete(entry);
    recount();
  }

  /** Counts as an entry of the user, so a record that is read anew doesn't overwrite the field. */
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
    $('<i class="photo-del" tap="removeMedia" role="button" aria-label="删除">')
      .data('record', () => remove(entry))
      .appendTo(element);
    element.on('click', ({ target }) => void (element.hasClass('failed') && !target.matches('.photo-del') && retry(entry)));
    entries.set(entry, element);
    // A field may be made before the page has started, while the address of the file server is still unknown.
    Brel.ready(() => loadImageUrl(element));
    recount();
  }

  /**
   * Uploads a file, and answers the reason if that fails. A tap on the tile of a failed file uploads it again instead
   * of opening it.
   */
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

  const settled = async (): Promise<boolean> => !taking || covered(keepOpen(() => taking!, { mustEnd: true }));

  async function sendAll(): Promise<string | undefined> {
    let failure: string | undefined;
    // The window stays open: a user who left now would lose the record that she is about to save.
    for (const entry of entries.keys()) failure = (await keepOpen(() => send(entry), { mustEnd: true })) ?? failure;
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
