import { $, html, VekApiUI } from 'core';
import { type Media, mediaField, mediaOf } from 'kit';

/** How much a box takes, and what it says when it is full. */
interface BoxRule {
  limit: number;
  full?: string;
  /** How long a video may be, in seconds. */
  longest?: number;
  tooLong?: string;
  /** The hint beside the box's name. */
  hint: string;
}

interface MediaBoxesOptions {
  /** The rules of a box, where they differ from the usual ones. With `null` there is no such box. */
  photoRule?: BoxRule | null;
  videoRule?: BoxRule | null;
  /** A photo's longer side is reduced to this number of pixels. */
  size?: number;
  /** The stored paths, joined by ",". */
  photos?: string;
  videos?: string;
  /** What `shown` has answered before. It is used instead of the paths, and may have files that the server lacks. */
  media?: Media[];
  /** At least one photo is required. */
  needsPhoto?: boolean;
  /** What the user is about to do. If an upload fails, the question whether to go on names it. "保存" unless told otherwise. */
  act?: string;
  /**
   * Called when a photo or video was added or removed. The page then saves that change by itself, and no other save waits for it.
   */
  changed?: () => void;
}

/** The stored paths, joined by ",". */
interface SentMedia {
  photos: string;
  videos: string;
}

export interface MediaBoxes {
  /** Whether a required photo is missing. If so, the user is told. */
  isMissing(): boolean;
  /** Waits for photos and videos that are being taken. False when nothing came of it. */
  settled(): Promise<boolean>;
  /** The photos and videos that the boxes show now. */
  shown(): Media[];
  /**
   * Uploads the files that the server lacks, and answers the paths of all files. Undefined when they can't be saved, which is
   * shown, or when the user doesn't want to go on without the files that failed.
   */
  upload(): Promise<SentMedia | undefined>;
}

const ninePhotos: BoxRule = { limit: 9, hint: '上传图片，最多9张' };
const nineVideos: BoxRule = { limit: 9, hint: '上传视频，最长10秒', longest: 10 };

const ofKind = (media: Media[], isVideo: boolean) => media.filter((one) => Boolean(one.isVideo) === isVideo);
const pathsOf = (media: Media[]) => media.map(({ path }) => path).join();

/** The photos and the videos of a finding, each kind in a box of its own. A box has room for nine unless told otherwise. */
export function mediaBoxes(at: string | Element | JQuery, options: MediaBoxesOptions = {}): MediaBoxes {
  const { photos = '', videos = '', media = mediaOf(photos, videos), needsPhoto, act = '保存', changed, size } = options;
  const { photoRule = ninePhotos, videoRule = nineVideos } = options;
  const place = $(at as HTMLElement).html(html`
    <div class="form-row tall ${needsPhoto && 'must'} ${!photoRule && 'dn'}">
      <span class="form-label">图片</span><span class="form-count">(${photoRule?.hint})</span><div class="photo-box"></div>
    </div>
    <div class="form-row tall ${!videoRule && 'dn'}">
      <span class="form-label">视频</span><span class="form-count">(${videoRule?.hint})</span><div class="video-box"></div>
    </div>`);
  place.toggleClass('dn', !photoRule && !videoRule);
  const shared = { changed, capture: { quality: 100, ...(size && { width: size, height: size }) } };
  const photoBox = mediaField(place.find('.photo-box'), { ...shared, ...photoRule, media: ofKind(media, false) });
  const videoBox = mediaField(place.find('.video-box'), { ...shared, ...videoRule, takes: 'video', media: ofKind(media, true) });

  function refuse(msg: string, box: string): undefined {
    void VekApiUI.showToast(msg);
    place.find(box)[0]!.scrollIntoView({ block: 'center' });
    return undefined;
  }

  function isMissing(): boolean {
    const isEmpty = Boolean(needsPhoto) && !photoBox.count();
    if (isEmpty) refuse('请上传图片', '.photo-box');
    return isEmpty;
  }

  const settled = async () => (await photoBox.settled()) && (await videoBox.settled());

  return {
    isMissing,
    settled,
    shown: () => [...photoBox.shown(), ...videoBox.shown()],

    async upload() {
      if (isMissing() || (!changed && !(await settled()))) return undefined;
      // A record may have more photos or videos than the box takes.
      if (photoRule && photoBox.count() > photoRule.limit) return refuse(`图片数量不能超过${photoRule.limit}`, '.photo-box');
      if (videoRule && videoBox.count() > videoRule.limit) return refuse(`视频数量不能超过${videoRule.limit}`, '.video-box');
      await photoBox.send();
      await videoBox.send();
      // Also asks about files that failed elsewhere on the page, because they would be forgotten there.
      const question = { msg: `有图片或视频上传失败，是否继续${act}？`, showHead: true, sureText: `继续${act}` };
      if ($('.photo.failed').length && !(await VekApiUI.confirmPop(question))) return undefined;
      if (needsPhoto && !photoBox.stored().length) return refuse('请上传图片', '.photo-box');
      return { photos: pathsOf(photoBox.stored()), videos: pathsOf(videoBox.stored()) };
    },
  };
}
