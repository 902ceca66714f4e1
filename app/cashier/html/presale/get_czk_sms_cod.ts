import '../shop/get_czk_sms_cod';
