import '../../payment/_dayClosing';
