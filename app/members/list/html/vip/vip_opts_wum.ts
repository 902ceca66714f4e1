import './vip_opts_nolva';
