import '../../settlement/_hundredths';
