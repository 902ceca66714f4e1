import { keepFile } from '../storage';
import { Refusal, service } from '../../server/service';

/** Answers the path under which the file is kept; other records hold that path. */
service('UploadFile', { form: 'invoke', keys: 'type' }, ({ db, files, text }) => {
  if (!files[0]) throw new Refusal('没有收到文件');
  return keepFile(db, files[0], text('type'));
});
