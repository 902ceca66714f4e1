/** For `getCustomPhotoBrowserSettings`: a picture that leaves the app tells who has taken it. */
export const againstLeaks = () => ({ waterMask: true, waterMaskStr: '', showShare: false, showSave: false });
