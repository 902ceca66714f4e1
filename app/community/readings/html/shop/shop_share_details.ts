import '../../_readers';
