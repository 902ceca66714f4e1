import '../shop/choose_organ_depot_vuq';
