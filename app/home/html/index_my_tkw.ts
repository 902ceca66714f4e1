import '../_outside';
