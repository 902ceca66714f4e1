// Loaded when the camera is first used in a browser that reads no codes itself.
import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill';

// By default the library would load its core from a foreign server.
prepareZXingModule({ overrides: { locateFile: () => '/device/decoder.wasm' } });
Object.assign(globalThis, { BarcodeDetector });
