import { $, html, VekApiUI } from 'core';
import { type Media, mediaField, mediaOf } from 'kit';

/** What a box takes, and how it says that it takes no more. */
interface BoxRule {
  limit: number;
  full?: string;
  /** Seconds that a video may last. */
  longest?: number;
  tooLong?: string;
  /** Beside the box's name. */
  hint: string;
}

interface MediaBoxesOptions {
  /** Where other rules than usual hold. Without a rule (null) there is no such box. */
  photoRule?: BoxRule | null;
  videoRule?: BoxRule | null;
  /** The pixels to which a photo's longer side is brought down. */
  size?: number;
  /** Paths joined by ",", as records keep them. */
  photos?: string;
  videos?: string;
  /** What `shown` has answered before, in place of the paths: also what the server doesn't have yet. */
  media?: Media[];
  /** A photo has to be there. */
  needsPhoto?: boolean;
  /** What the person is about to do, for the question whether to go on without what failed: "保存" unless told otherwise. */
  act?: string;
  /** A photo or video was added or removed, and is saved by itself: no other save waits for it. */
  changed?: () => void;
}

/** Paths joined by ",". */
interface SentMedia {
  photos: string;
  videos: string;
}

export interface MediaBoxes {
  /** Whether the photo that has to be there isn't, of which the person was told. */
  isMissing(): boolean;
  /** Waits for what is being taken. False when nothing came of it. */
  settled(): Promise<boolean>;
  /** Photos and videos as they stand there. */
  shown(): Media[];
  /**
   * Uploads what the server lacks, and answers all that it has. Undefined when that can't be saved, of which the person was
   * told, or when he doesn't want to go on without what failed.
   */
  upload(): Promise<SentMedia | undefined>;
}

const ninePhotos: BoxRule = { limit: 9, full: '最多只能选择9张图片', hint: '上传图片，最多9张' };
const nineVideos: BoxRule = { limit: 9, full: '最多只能选择9个视频', hint: '上传视频，最长10秒', longest: 10 };

const ofKind = (media: Media[], isVideo: boolean) => media.filter((one) => Boolean(one.isVideo) === isVideo);
const pathsOf = (media: Media[]) => media.map(({ path }) => path).join();

/** The photos and the videos that belong to a finding, each in a box of its own, with room for nine unless told otherwise. */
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
      // The record may have brought more than the box takes.
      if (photoRule && photoBox.count() > photoRule.limit) return refuse(`图片数量不能超过${photoRule.limit}`, '.photo-box');
      if (videoRule && videoBox.count() > videoRule.limit) return refuse(`视频数量不能超过${videoRule.limit}`, '.video-box');
      await photoBox.send();
      await videoBox.send();
      // Also one that failed elsewhere on the page: it would be forgotten there.
      const question = { msg: `有图片或视频上传失败，是否继续${act}？`, showHead: true, sureText: `继续${act}` };
      if ($('.photo.failed').length && !(await VekApiUI.confirmPop(question))) return undefined;
      if (needsPhoto && !photoBox.stored().length) return refuse('请上传图片', '.photo-box');
      return { photos: pathsOf(photoBox.stored()), videos: pathsOf(videoBox.stored()) };
    },
  };
}
