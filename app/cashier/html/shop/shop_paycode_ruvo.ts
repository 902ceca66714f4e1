import '../../payment/_receipt';
