import '../../_withoutDealers';
