import { $, VekApiUI } from 'core';
import { mayLeave } from '../leaving';
import { mediaField } from './field';
import type { Media } from './tiles';

interface WritingOptions {
  /** Asked when some of them could not be uploaded. */
  goOn?: Parameters<ReturnType<typeof mediaField>['upload']>[0];
}

interface Wanted {
  /** Said when there are no words. Without it photos or videos can do alone. */
  missing?: string;
  /** Puts the cursor into the text then. */
  focuses?: boolean;
}

/**
 * What people write to each other at length: a text in the page's `#content`, with photos and videos in its `#media`.
 *
 *     const writing = startWriting();
 *     const written = await writing.read(); // when sending
 */
export function startWriting({ goOn = '有图片/视频上传失败，是否继续提交？' }: WritingOptions = {}) {
  const content = $<HTMLTextAreaElement>('#content');
  const media = mediaField('#media', { takes: 'all', capture: { quality: 100 } });
  return {
    /** The answer to the back key: what is written isn't lost by one tap. */
    mayLeave: (): boolean => mayLeave(Boolean(content.val()) || media.count() > 0),

    /** Uploads the files, and answers all that is to be sent. Undefined when it can't be sent so, which was told. */
    async read({ missing, focuses = !missing }: Wanted = {}): Promise<{ words: string; files: Media[] } | undefined> {
      content.trigger('blur');
      const files = await media.upload(goOn);
      if (!files) return undefined;
      const words = content.val()!;
      if (words || (!missing && files.length)) return { words, files };
      void VekApiUI.showToast(missing ?? '请输入文本或选择图片、视频上传', 1000);
      content.val('');
      if (focuses) VekApiUI.focusInput(content);
      return undefined;
    },
  };
}
