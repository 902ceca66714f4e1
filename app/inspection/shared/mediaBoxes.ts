import { $, html, VekApiUI } from 'core';
import { type Media, mediaField, mediaOf } from 'kit';

export interface MediaBoxesOptions {
  /** Paths joined by ",", as records keep them. */
  photos?: string;
  videos?: string;
  /** A photo has to be there. */
  needsPhoto?: boolean;
  /** What the person is about to do, for the question whether to go on without what failed: "保存" unless told otherwise. */
  act?: string;
  /** A photo or video was added or removed. */
  changed?: () => void;
}

/** Paths joined by ",". */
export interface SentMedia {
  photos: string;
  videos: string;
}

export interface MediaBoxes {
  /** Whether the photo that has to be there isn't, of which the person was told. */
  isMissing(): boolean;
  /**
   * Uploads what the server lacks, and answers all that it has. Undefined when that can't be saved, of which the person was
   * told, or when he doesn't want to go on without what failed.
   */
  upload(): Promise<SentMedia | undefined>;
}

const limit = 9;
/** Seconds. */
const longest = 10;

const pathsOf = (media: Media[]) => media.map(({ path }) => path).join();

/** The photos and the videos that belong to a finding, each in a box of its own with room for nine. */
export function mediaBoxes(at: string | Element | JQuery, options: MediaBoxesOptions = {}): MediaBoxes {
  const { photos = '', videos = '', needsPhoto, act = '保存', changed } = options;
  const place = $(at as HTMLElement).html(html`
    <div class="form-row tall ${needsPhoto && 'must'}">
      <span class="form-label">图片</span><span class="form-count">(上传图片，最多9张)</span><div class="photo-box"></div>
    </div>
    <div class="form-row tall">
      <span class="form-label">视频</span><span class="form-count">(上传视频，最长10秒)</span><div class="video-box"></div>
    </div>`);
  const shared = { limit, changed, capture: { quality: 100 } };
  const photoBox = mediaField(place.find('.photo-box'), { ...shared, media: mediaOf(photos), full: '最多只能选择9张图片' });
  const videoBox = mediaField(place.find('.video-box'), {
    ...shared,
    takes: 'video',
    longest,
    media: mediaOf('', videos),
    full: '最多只能选择9个视频',
  });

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

  return {
    isMissing,

    async upload() {
      if (isMissing()) return undefined;
      if (photoBox.count() > limit) return refuse('图片数量不能超过9', '.photo-box');
      if (videoBox.count() > limit) return refuse('视频数量不能超过9', '.video-box');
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
