import '../../payment/_scanTab';
