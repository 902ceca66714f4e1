import '../../_outside';
