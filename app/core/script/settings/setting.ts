globalThis.getCustomSettings = () => ({ setStatusBarStyle: true });

globalThis.getCustomPhotoBrowserSettings = () => ({ waterMask: false, waterMaskStr: '', showShare: true, showSave: true });
