/**
 * The result of `getCustomPhotoBrowserSettings` for confidential pictures: a watermark names the user, and the pictures can't
 * be shared or saved.
 */
export const confidentialPictures = () => ({ waterMask: true, waterMaskStr: '', showShare: false, showSave: false });
