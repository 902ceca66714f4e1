globalThis.getCustomSettings = () => ({ setStatusBarStyle: true, checkUserDevice: '0' });

globalThis.getCustomPhotoBrowserSettings = () => ({ waterMask: true, waterMaskStr: '', showShare: false, showSave: false });
