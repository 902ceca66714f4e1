import '../shop/coupon_validation';
