import '../../tkw/_outside';
