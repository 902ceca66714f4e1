import { keepFile } from '../storage';
import { Refusal, service } from '../../server/service';

/** Returns the path of the stored file, which other records then hold. */
service('UploadFile', { form: 'invoke', keys: 'type' }, ({ db, files, text }) => {
  if (!files[0]) throw new Refusal('没有收到文件');
  return keepFile(db, files[0], text('type'));
});
