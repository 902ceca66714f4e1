/**
 * The whole contract between the app and the phone it runs on. The app uses nothing else of the device, and reaches
 * it as the page global `device`, which is there before the page's first script runs.
 *
 * Unless a line says otherwise:
 * - an operation that has to wait returns a promise, which ends in an answer and never in an exception: the answer of
 *   what can fail says `ok`, and when that is false `error` is a text that can be shown;
 * - data that leaves the page is copied as JSON, so no two pages ever hold the same object;
 * - addresses of local files begin with `widget://` (the packaged app, read-only), `fs://` (files that may be written
 *   and that survive a restart; `fs://widget/` is the writable copy of the app) or `cache://` (files that may go).
 */
export interface Device {
  /** The page that this bridge belongs to. */
  readonly page: PageFacts;
  readonly facts: DeviceFacts;
  readonly windows: Windows;
  readonly events: Events;
  readonly dialogs: Dialogs;
  readonly files: Files;
  readonly http: Http;
  /** Texts shared by all pages; they survive a restart. */
  readonly store: Store;
  /** Secrets, kept encrypted; never readable through `store` or `files`. */
  readonly secrets: Secrets;
  readonly permissions: Permissions;
  readonly media: Media;
  readonly scanner: Scanner;
  readonly location: Location;
  readonly phone: Phone;
  readonly clipboard: Clipboard;
  readonly share: Share;
  readonly push: Push;
  readonly notifications: Notifications;
  readonly screen: Screen;
  readonly keyboard: Keyboard;
  readonly documents: Documents;
  readonly audio: Audio;
  readonly app: App;
  /** Absent on a phone that has no live video. */
  readonly live?: Live;
}

export type Json = unknown;
export type JsonRecord = Record<string, any>;
/** Ends the listening it was returned for. */
export type Stop = () => void;
/** `ok` false: it did not happen, and `error` says why. `cancelled`: the person chose not to. `full`: there is no room for it. */
export type Outcome<T = unknown> = ({ ok: true } & T) | { ok: false; error: string; cancelled?: boolean; full?: boolean };

export interface PageFacts {
  /** Name of the window that the page is in. */
  readonly window: string;
  /** Name of the page's frame; empty for the page that the window itself opened. */
  readonly frame: string;
  /** Name of the frame group that the frame belongs to, or empty. */
  readonly group: string;
  /** The parameters that the opener gave, the page's own copy. */
  readonly params: JsonRecord;
}

export interface DeviceFacts {
  readonly system: 'ios' | 'android';
  readonly systemVersion: string;
  readonly model: string;
  /** What its owner calls the phone. */
  readonly name: string;
  /** The mobile carrier. */
  readonly operator: string;
  /** Stays the same for this installation on this device. */
  readonly deviceId: string;
  readonly appId: string;
  readonly appVersion: string;
  /** Pixels at each edge that the screen's shape or the system's bars cover. */
  safeArea(): { top: number; right: number; bottom: number; left: number };
  connection(): 'wifi' | 'mobile' | 'none';
}

// ---------------------------------------------------------------------------------------------------------------------

/** Positions and sizes in pixels of the window. "auto" fills what is left to the right or below. */
export interface Rectangle {
  x?: number;
  y?: number;
  w?: number | 'auto';
  h?: number | 'auto';
}

export interface PageLook {
  /** A frame may be see-through. A window never is: what lies below it does not show. */
  background?: string;
  /** Whether the page bounces at the ends of its scroll. */
  bounces?: boolean;
  scrollBars?: boolean;
  scrollToTop?: boolean;
  zoom?: boolean;
  /** What happens when the soft keyboard would cover the focused input. */
  keyboard?: 'resize' | 'pan';
}

/** What windows and frames have in common as pop-ups. */
export interface Opening {
  /** Called once when the page of this opening is gone: closed, or replaced by another page under its name. */
  onClosed?: () => void;
}

export interface WindowRequest extends PageLook, Opening {
  name: string;
  /** Address of the page: a local file or a web address. */
  url: string;
  params?: JsonRecord;
  swipeBack?: boolean;
  /** Lets the page draw before the new window slides in: how many milliseconds it may take at most. */
  delay?: number;
  transition?: 'push' | 'fade' | 'rise' | 'none';
}

export interface FrameRequest extends PageLook, Opening {
  name: string;
  url: string;
  params?: JsonRecord;
  rect?: Rectangle;
  /** Load the page anew when a frame of this name is open. Default: it is brought to the front as it is. */
  reload?: boolean;
}

export interface FrameGroupRequest extends PageLook {
  name: string;
  frames: { name: string; url: string; params?: JsonRecord }[];
  rect?: Rectangle;
  /** Position of the frame to show first. */
  index?: number;
  /** Whether a sideways swipe changes the frame. */
  swipe?: boolean;
  /** How many frames to load beside the one that shows. */
  preload?: number;
  params?: JsonRecord;
}

export interface FrameReport {
  kind: 'start' | 'progress' | 'end' | 'title' | 'address';
  /** The new title or address, or the progress from 0 to 100. */
  value?: string | number;
  /** Set with `end` when the page could not be loaded. */
  error?: string;
}

/** Every operation on frames means the frames of the calling page's own window. */
export interface Windows {
  /** Opens a window above all others. One that is open under this name comes to the front and shows the new page. */
  open(request: WindowRequest): void;
  /** Closes the named window, or the calling page's own. Unknown names do nothing. */
  close(name?: string): void;
  /** Closes every window above the named one. Without such a window nothing happens. */
  closeAbove(name: string): void;
  /** Names of the open windows, the lowest first. */
  names(): string[];
  setSwipeBack(on: boolean): void;

  openFrame(request: FrameRequest): void;
  /** Closes the named frame, or the calling page's own. */
  closeFrame(name?: string): void;
  /** Names of the window's open frames, the lowest first. */
  frameNames(): string[];
  setFrame(name: string, change: { rect?: Rectangle; hidden?: boolean }): void;
  bringFrameToFront(name: string): void;
  /** Steps back in the frame's web page. Answers false when there is nothing to go back to. */
  frameBack(name: string): Promise<boolean>;
  /** Reports how the named frame's page loads, for as long as the calling page lives. */
  onFrameLoad(name: string, listener: (report: FrameReport) => void): Stop;

  /** `onChange` is told the frame that shows now: right after opening, and after each change. */
  openGroup(request: FrameGroupRequest, onChange?: (shown: { index: number; name: string }) => void): void;
  setGroup(name: string, change: { rect?: Rectangle; hidden?: boolean; index?: number; reload?: boolean }): void;
  closeGroup(name: string): void;
}

// ---------------------------------------------------------------------------------------------------------------------

/**
 * Events of the device itself, told only to the pages they concern:
 * `viewappear`, `viewdisappear` (the page's window is on top now, or no longer), `pause`, `resume` (the app leaves or
 * returns to the foreground), `keyback` (the back key; with a listener the window does not close by itself),
 * `scrolltobottom` (the page was scrolled to its end), `online`, `offline`, `noticeclicked` (a notification of
 * the app's own was tapped; carries the `extra` that it was posted with), `appintent` (the app was opened from outside;
 * carries `params`, which hold the push message as `push` when a tap on one did it).
 */
export type DeviceEvent =
  | 'viewappear'
  | 'viewdisappear'
  | 'pause'
  | 'resume'
  | 'keyback'
  | 'scrolltobottom'
  | 'online'
  | 'offline'
  | 'noticeclicked'
  | 'appintent';

export interface Events {
  /** Sends a named event to every page that listens, in any window, the sender's own listeners included. */
  send(name: string, extra?: Json): void;
  /** Listens until stopped or until the page closes. `extra` is absent when the sender gave none. */
  on(
    name: DeviceEvent | (string & {}),
    listener: (extra: any) => void,
    options?: {
      /** `scrolltobottom` only: how many pixels before the end count as the end. */
      distance?: number;
    },
  ): Stop;
  /** Calls `listener` when the page is pulled down at its top. The header rests again after `refreshed`. */
  onPullToRefresh(listener: () => void, texts?: { pull?: string; release?: string; loading?: string }): Stop;
  refreshed(): void;
}

export interface Dialogs {
  /** The message outlives the page that asked for it. */
  toast(request: { text: string; duration?: number; at?: 'top' | 'middle' | 'bottom'; global?: boolean }): void;
  /** Texts are shown as text, never as markup. Ends when the person has dismissed it. */
  alert(request: { title?: string; text: string; button?: string }): Promise<void>;
  /** Answers the position of the tapped button, counted from 1; 0 when the dialog was left without one. */
  confirm(request: { title?: string; text: string; buttons?: string[] }): Promise<number>;
  /** As `confirm`: first the `buttons`, then the `destructive` one, then `cancel`. */
  actionSheet(request: { title?: string; buttons: string[]; destructive?: string; cancel?: string }): Promise<number>;
  /** One progress box for the whole app. `modal` keeps the person from touching anything else. */
  showProgress(request: { title?: string; text?: string; modal?: boolean }): void;
  hideProgress(): void;
}

// ---------------------------------------------------------------------------------------------------------------------

export interface Files {
  /** The text of a file, at once; null when it can't be read. */
  readNow(path: string): string | null;
  /** At once: what lies there. */
  kind(path: string): 'file' | 'folder' | 'none';
  read(path: string): Promise<Outcome<{ text: string }>>;
  write(path: string, content: string | Blob): Promise<Outcome>;
  /** Full addresses of what the folder holds, at once; null when it can't be read. */
  list(folder: string): string[] | null;
  /** Copies a file to an address of a file, replacing what is there. */
  copy(from: string, to: string): Promise<Outcome>;
  rename(from: string, to: string): Promise<Outcome>;
  /** Removes a file, or a folder with all it holds. Nothing there counts as done. */
  remove(path: string): Promise<Outcome>;
  /** Unpacks an archive into a folder. An entry that would leave the folder fails the whole, and nothing is written. */
  unzip(archive: string, folder: string): Promise<Outcome>;
  /** MD5 of a file, 32 lower-case hexadecimal digits. */
  md5(path: string): Promise<Outcome<{ digest: string }>>;
  size(path: string): Promise<Outcome<{ bytes: number }>>;
  /** How many bytes may still be written. */
  room(): Promise<number>;
  /** An address under which a picture or video element of a page can show the file. Web addresses come back as given. */
  address(path: string): string;
}

export interface HttpRequest {
  url: string;
  method?: 'get' | 'post';
  headers?: Record<string, string>;
  /** Form fields; records and lists inside them are sent as JSON text. */
  values?: JsonRecord;
  /** Local files to upload, by form field. */
  files?: Record<string, string | string[]>;
  /** A body to send as it is, in place of `values` and `files`. */
  body?: string;
  contentType?: string;
  /** Milliseconds; 0 waits without end. */
  timeout?: number;
  /** Told from 0 to 100 while an upload runs. */
  onProgress?: (percent: number) => void;
  /** With this name the request can be cancelled. */
  tag?: string;
}

/**
 * `code`: 0 no connection, or the server failed (`status` tells which), 1 timed out (408 and 504 too), 2 refused
 * (401, 403), 3 the request or its answer could not be read.
 */
export type HttpAnswer =
  | { ok: true; status: number; headers: Record<string, string>; body: string }
  | { ok: false; code: 0 | 1 | 2 | 3; status?: number; body?: string; error: string };

export interface Http {
  request(request: HttpRequest): Promise<HttpAnswer>;
  cancel(tag: string): void;
  /** Loads an address into a local file, going on where an earlier attempt broke off. */
  download(request: {
    url: string;
    to: string;
    resume?: boolean;
    onProgress?: (percent: number) => void;
  }): Promise<Outcome<{ path: string }>>;
}

export interface Store {
  get(key: string): string | null;
  /** False when the device could not keep it (store full or blocked); it then lasts until the app is closed. */
  set(key: string, value: string): boolean;
  remove(key: string): void;
}

export interface Secrets {
  get(name: string): Promise<string | null>;
  set(name: string, secret: string): Promise<Outcome>;
  remove(name: string): Promise<void>;
}

export type Permission =
  | 'camera'
  | 'contacts'
  | 'microphone'
  | 'photos'
  | 'location'
  | 'notification'
  | 'calendar'
  | 'phone'
  | 'sensor'
  | 'sms'
  | 'storage';

export interface Permissions {
  /** At once, in the order asked. */
  check(names: string[]): { name: string; granted: boolean }[];
  request(names: string[], code?: number): Promise<{ name: string; granted: boolean }[]>;
}

// ---------------------------------------------------------------------------------------------------------------------

export interface MediaItem {
  path: string;
  type: 'picture' | 'video';
  /** Seconds, of a video. */
  duration?: number;
  bytes?: number;
}

export interface Media {
  /** Takes one with the camera, or lets the person choose up to `count` from the album. */
  pick(request: {
    from: 'camera' | 'album';
    type: 'picture' | 'video' | 'all';
    count?: number;
    /** Longest side in pixels and quality from 0 to 100 of the pictures handed over. */
    size?: number;
    quality?: number;
    /** Of a video that is taken; a phone that has only one way to film passes over it. */
    videoQuality?: 'low' | 'medium' | 'high';
  }): Promise<Outcome<{ items: MediaItem[] }>>;
  saveToAlbum(path: string): Promise<Outcome>;
  playVideo(request: { url: string; title?: string }): Promise<void>;
  crop(request: { path: string; width: number; height: number }): Promise<Outcome<{ path: string }>>;
}

export interface Scanner {
  /** Full-screen scan for one code. */
  scan(): Promise<Outcome<{ code: string; type: 'qr' | 'bar' }>>;
  /** A scan view inside the page's window that reports one code after another until it is stopped. */
  watch(request: { rect: Rectangle }, listener: (read: { code: string; type: 'qr' | 'bar' }) => void): ScanView;
  /** Writes a QR picture of the text into a local file. */
  encode(request: { text: string; size?: number }): Promise<Outcome<{ path: string }>>;
}

export interface ScanView {
  pause(): void;
  resume(): void;
  light(on: boolean): void;
  close(): void;
}

export interface Position {
  longitude: number;
  latitude: number;
  /** Metres. */
  accuracy?: number;
}

export interface Location {
  position(): Promise<Outcome<Position>>;
  /** The address at a position, in the parts that the map service gives. A failure has that service's `code`, and may lack a text. */
  address(at: Position): Promise<
    Outcome<{ address: string; province: string; city: string; district: string; street: string; number: string }> & {
      code?: number | 'NETWORK_ERROR';
    }
  >;
  /** Opens the device's map with a way to the place. */
  route(to: Position & { name?: string }): Promise<Outcome>;
}

export interface Phone {
  /** Hands the number to the phone. The app can't know whether the call was made: see `onCall`. */
  call(number: string): Promise<Outcome>;
  /** Told while the app is open: a call that rings, is taken, has ended. */
  onCall(listener: (state: 'ringing' | 'active' | 'ended') => void): Stop;
  /** Opens the message app with the text; `ok` only when the person says it was sent. */
  sms(request: { numbers: string[]; text: string }): Promise<Outcome>;
}

export interface Clipboard {
  write(text: string): Promise<Outcome>;
  read(): Promise<Outcome<{ text: string }>>;
}

export interface Share {
  /** At once: whether WeChat is on this device. */
  installed(): boolean;
  /** `ok` only when WeChat reported it as sent. `code` is WeChat's own number for a failure. */
  send(request: {
    kind: 'text' | 'picture' | 'link' | 'music' | 'video' | 'miniProgram';
    to: 'session' | 'timeline' | 'favorite';
    title?: string;
    description?: string;
    thumb?: string;
    text?: string;
    picture?: string;
    url?: string;
    musicDataUrl?: string;
    miniProgram?: { id: string; path: string; type?: number };
    /** The application's key at WeChat; without it the one that the package was made with. */
    apiKey?: string;
  }): Promise<Outcome & { code?: number }>;
}

export interface Push {
  /** Messages that are sent to this alias, or to one of these tags, reach this device from now on. */
  register(request: { alias: string; tags: string[] }): Promise<Outcome>;
  unregister(): Promise<void>;
  /** A message that arrives while the app is in front; otherwise the device posts it as a notification itself. */
  onMessage(listener: (message: { title: string; text: string; extra: JsonRecord }) => void): Stop;
}

export interface Notifications {
  /** Posts a notification of the app's own. Its tap raises `noticeclicked` with `extra`. `vibrate`: milliseconds on and off. */
  post(request: { title: string; text: string; extra?: JsonRecord; vibrate?: number[] }): Promise<Outcome<{ id: string }>>;
  /** Removes one, or all. */
  cancel(id?: string): void;
  setBadge(count: number): void;
}

export interface Screen {
  setStatusBar(look: { style: 'light' | 'dark'; color?: string }): void;
  fullScreen(on: boolean): void;
  orientation(to: 'portrait' | 'landscape' | 'auto'): void;
  keepOn(on: boolean): void;
}

export interface Keyboard {
  toggle(): void;
}

export interface Documents {
  /** Opens a document in the device's viewer for its kind. */
  open(path: string): Promise<Outcome>;
  /** Opens an address in the device's browser. */
  browse(url: string): Promise<Outcome>;
  /** For the developer: shows what a folder holds. */
  browseFiles(folder: string): void;
}

export interface Audio {
  play(path: string): Promise<Outcome>;
  stop(): void;
  record(): Promise<Outcome>;
  stopRecord(): Promise<Outcome<{ path: string; duration: number }>>;
}

/** What a person films live, and how it is sent. */
export interface LiveOptions {
  camera: 'back' | 'front';
  /** A phone that films less well sends what it has. */
  resolution: '540P' | '720P' | '1080P';
  frameRate: number;
  orientation: 'portrait' | 'landscape';
  /** Kilobits a second: at first, on a good network, and at least. */
  bitRate: number;
  targetBitRate: number;
  minBitRate: number;
  /** What is kept up on a poor network. */
  quality: 'resolution' | 'fluency';
  beauty: boolean;
  /** `professional` finds the faces in the picture first. */
  beautyMode: 'normal' | 'professional';
  videoOnly: boolean;
  audioOnly: boolean;
}

export interface Live {
  /** Gets camera and microphone ready. Nothing shows before `preview`, and nothing is sent before `push`. */
  publisher(options: LiveOptions): Promise<Outcome<{ publisher: LivePublisher }>>;
  /**
   * A player in the page's window, below its frames. The picture fills the rectangle and is cropped; while there is none,
   * the page shows. `stopped` comes when the stream or the recording has ended, not when the page ends it.
   */
  player(request: { rect: Rectangle }, listener: (state: 'playing' | 'stopped' | 'failed') => void): LivePlayer;
}

/** A phone passes over what its camera can't do. */
export interface LivePublisher {
  /** Shows the camera's picture in the page's window, below its frames; it fills the rectangle and is cropped. */
  preview(request: { rect: Rectangle }): Promise<Outcome>;
  /** `ok` once the server takes the stream. After a break of the network the phone connects again by itself. */
  push(url: string): Promise<Outcome>;
  switchCamera(): void;
  setMute(muted: boolean): void;
  setFlash(on: boolean): void;
  setAutoFocus(on: boolean): void;
  setBeauty(on: boolean): void;
  /** How strong one part of the beauty filter is, from 0 to 100. */
  setBeautyLevel(part: LiveBeauty, level: number): void;
  /** Ends the stream and the preview. */
  close(): void;
}

export type LiveBeauty = 'whitening' | 'smoothing' | 'ruddiness' | 'cheekPink' | 'thinFace' | 'shortFace' | 'bigEyes';

export interface LivePlayer {
  /** `ok` once the address could be opened; it then plays. A failure is told to the listener too. */
  play(url: string): Promise<Outcome>;
  pause(): void;
  resume(): void;
  stop(): void;
  setMute(muted: boolean): void;
  /** From 0 to 100. */
  setVolume(volume: number): void;
  close(): void;
}

export interface App {
  /** Leaves the app. */
  close(): void;
  /** Starts the app again from its root page. */
  restart(): void;
  /** Removes cached files that are older than this. */
  clearCache(days: number): Promise<void>;
  setRemoteDebugging(on: boolean): void;
}

declare global {
  /** Absent only where a page runs outside the phone. */
  // eslint-disable-next-line no-var
  var device: Device;
}
