import '../../payment/_dayClosing';
import '../../payment/_scanTab';
