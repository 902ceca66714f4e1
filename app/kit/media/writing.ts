import { $, VekApiUI } from 'core';
import { mayLeave } from '../leaving';
import { mediaField } from './field';
import type { Media } from './tiles';

interface WritingOptions {
  /** The question whether to go on when some files could not be uploaded. */
  goOn?: Parameters<ReturnType<typeof mediaField>['upload']>[0];
}

interface Wanted {
  /** The toast when there is no text. Without this option photos or videos are enough. */
  missing?: string;
  /** Puts the cursor into the text when the text is missing. */
  focuses?: boolean;
}

/**
 * A form for a longer message, as a post or a reply: a text in the page's `#content`, with photos and videos in its
 * `#media`.
 *
 *     const writing = startWriting();
 *     const written = await writing.read(); // when sending
 */
export function startWriting({ goOn = '有图片/视频上传失败，是否继续提交？' }: WritingOptions = {}) {
  const content = $<HTMLTextAreaElement>('#content');
  const media = mediaField('#media', { takes: 'all', capture: { quality: 100 } });
  return {
    /** The answer to the back key, which asks before written text is lost. */
    mayLeave: (): boolean => mayLeave(Boolean(content.val()) || media.count() > 0),

    /**
     * Uploads the files, and answers the text and the files to send. Undefined when something is missing or has failed,
     * which the user has been told.
     */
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
