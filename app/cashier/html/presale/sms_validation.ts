import '../shop/sms_validation';
