// Loaded when the camera is first used in a browser that reads no codes itself.
import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill';

// Left alone, the library would fetch its core from somebody else's server.
prepareZXingModule({ overrides: { locateFile: () => '/device/decoder.wasm' } });
Object.assign(globalThis, { BarcodeDetector });
