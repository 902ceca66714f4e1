/**
 * Everything that the app can use of the phone. A page finds it in the global `device`, which exists before the page's
 * first script runs. Only pages below `widget://` and `fs://widget/` get it: never a web page, nor a frame within one.
 *
 * Unless a line says otherwise:
 * - an operation that has to wait returns a promise, which ends in an answer and never in an exception: the answer of
 *   what can fail says `ok`, and when that is false `error` is a text that can be shown;
 * - data that leaves the page is copied as JSON, so no two pages ever hold the same object;
 * - addresses of local files begin with `widget://` (the packaged app, read-only), `fs://` (files that may be written
 *   and that survive a restart; `fs://widget/` is the writable copy of the app) or `cache://` (files that may go).
 */
export interface Device {
  /** The page to which this `device` belongs. */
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
/** Ends the listening for which it was returned. */
export type Stop = () => void;
/**
 * `ok` false: the operation has failed, and `error` says why. `cancelled`: the user has cancelled it. `full`: there is
 * not enough space.
 */
export type Outcome<T = unknown> = ({ ok: true } & T) | { ok: false; error: string; cancelled?: boolean; full?: boolean };

export interface PageFacts {
  /** The name of the window that contains the page. */
  readonly window: string;
  /** Name of the page's frame; empty for the page that the window itself opened. */
  readonly frame: string;
  /** Name of the frame group that the frame belongs to, or empty. */
  readonly group: string;
  /** A copy of the parameters with which the page was opened. */
  readonly params: JsonRecord;
}

export interface DeviceFacts {
  readonly system: 'ios' | 'android';
  readonly systemVersion: string;
  readonly model: string;
  /** The name that the owner has given the phone. */
  readonly name: string;
  /** The mobile carrier. */
  readonly operator: string;
  /** An id that stays the same as long as the app is installed on this phone. */
  readonly deviceId: string;
  readonly appId: string;
  readonly appVersion: string;
  /** Pixels at each edge that the screen's shape or the system's bars cover. */
  safeArea(): { top: number; right: number; bottom: number; left: number };
  connection(): 'wifi' | 'mobile' | 'none';
}

// ---------------------------------------------------------------------------------------------------------------------

/** Positions and sizes in pixels of the window. "auto" fills the remaining space to the right or below. */
export interface Rectangle {
  x?: number;
  y?: number;
  w?: number | 'auto';
  h?: number | 'auto';
}

export interface PageLook {
  /** A frame may be transparent. A window never is: the windows below it don't show through. */
  background?: string;
  /** Whether the page bounces when the user scrolls beyond its ends. */
  bounces?: boolean;
  scrollBars?: boolean;
  scrollToTop?: boolean;
  zoom?: boolean;
  /** What happens when the soft keyboard would cover the focused input. */
  keyboard?: 'resize' | 'pan';
}

/** The options that windows and frames share when they serve as pop-ups. */
export interface Opening {
  /** Called once when the page that was opened has gone: closed, or replaced by another page under the same name. */
  onClosed?: () => void;
}

export interface WindowRequest extends PageLook, Opening {
  name: string;
  /** Address of the page: a local file or a web address. */
  url: string;
  params?: JsonRecord;
  swipeBack?: boolean;
  /** Milliseconds, at most, for the page to draw before the new window slides in. */
  delay?: number;
  transition?: 'push' | 'fade' | 'rise' | 'none';
}

export interface FrameRequest extends PageLook, Opening {
  name: string;
  url: string;
  params?: JsonRecord;
  rect?: Rectangle;
  /** Loads the page anew if a frame of this name is already open. By default that frame is brought to the front unchanged. */
  reload?: boolean;
}

export interface FrameGroupRequest extends PageLook {
  name: string;
  frames: { name: string; url: string; params?: JsonRecord }[];
  rect?: Rectangle;
  /** Position of the frame to show first. */
  index?: number;
  /** Whether the user can change the frame by swiping sideways. */
  swipe?: boolean;
  /** How many frames to load in advance beside the visible one. */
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

/** Windows and frames. Operations on frames always mean the frames of the calling page's own window. */
export interface Windows {
  /** Opens a window above all others. If one is already open under this name, it comes to the front and shows the new page. */
  open(request: WindowRequest): void;
  /** Closes the named window, by default the calling page's own. An unknown name has no effect. */
  close(name?: string): void;
  /** Closes all windows above the named one. If there is no such window, nothing happens. */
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
  /** Goes back to the former page in the frame's web page. False when there is none. */
  frameBack(name: string): Promise<boolean>;
  /** Reports how the page in the named frame loads, until the calling page closes. */
  onFrameLoad(name: string, listener: (report: FrameReport) => void): Stop;

  /**
   * Opens frames as a group, of which one is visible. `onChange` gets the visible frame right after opening, and after
   * each change.
   */
  openGroup(request: FrameGroupRequest, onChange?: (shown: { index: number; name: string }) => void): void;
  setGroup(name: string, change: { rect?: Rectangle; hidden?: boolean; index?: number; reload?: boolean }): void;
  closeGroup(name: string): void;
}

// ---------------------------------------------------------------------------------------------------------------------

/**
 * Events of the device itself, sent only to the pages that they concern: `viewappear`, `viewdisappear` (the page's
 * window is on top now, or no longer), `pause`, `resume` (the app leaves or returns to the foreground), `keyback` (the
 * back key; with a listener the window does not close by itself), `scrolltobottom` (the page was scrolled to its end),
 * `online`, `offline`, `noticeclicked` (a notification of the app's own was tapped; carries the `extra` that it was
 * posted with), `appintent` (the app was opened from outside; carries `params`, which hold the push message as `push`
 * when a tap on one did it).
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
  /** Listens until the returned function is called or the page closes. `extra` is undefined when the sender gave none. */
  on(
    name: DeviceEvent | (string & {}),
    listener: (extra: any) => void,
    options?: {
      /** `scrolltobottom` only: how many pixels before the end count as the end. */
      distance?: number;
    },
  ): Stop;
  /** Calls `listener` when the user pulls the page down at its top. The pull-down header closes after `refreshed`. */
  onPullToRefresh(listener: () => void, texts?: { pull?: string; release?: string; loading?: string }): Stop;
  refreshed(): void;
}

export interface Dialogs {
  /** Shows a short message, which stays when the page that sent it closes. */
  toast(request: { text: string; duration?: number; at?: 'top' | 'middle' | 'bottom'; global?: boolean }): void;
  /** Shows a message, always as plain text. The promise settles when the user has closed it. */
  alert(request: { title?: string; text: string; button?: string }): Promise<void>;
  /**
   * Asks a question. The answer is the position of the tapped button, counted from 1; 0 when the user has closed the
   * dialog in another way.
   */
  confirm(request: { title?: string; text: string; buttons?: string[] }): Promise<number>;
  /** Like `confirm`. The positions count first the `buttons`, then the `destructive` one, then `cancel`. */
  actionSheet(request: { title?: string; buttons: string[]; destructive?: string; cancel?: string }): Promise<number>;
  /** Shows the progress box, of which the whole app has only one. With `modal` the user can't touch anything else. */
  showProgress(request: { title?: string; text?: string; modal?: boolean }): void;
  hideProgress(): void;
}

// ---------------------------------------------------------------------------------------------------------------------

export interface Files {
  /** Reads the text of a file without waiting; null when the file can't be read. */
  readNow(path: string): string | null;
  /** Tells without waiting whether there is a file or a folder. */
  kind(path: string): 'file' | 'folder' | 'none';
  read(path: string): Promise<Outcome<{ text: string }>>;
  write(path: string, content: string | Blob): Promise<Outcome>;
  /** The full addresses of everything in a folder, without waiting; null when the folder can't be read. */
  list(folder: string): string[] | null;
  /** Copies a file. `to` is the address of the new file; an existing one is replaced. */
  copy(from: string, to: string): Promise<Outcome>;
  rename(from: string, to: string): Promise<Outcome>;
  /** Removes a file, or a folder with its contents. If there is nothing to remove, that counts as done. */
  remove(path: string): Promise<Outcome>;
  /**
   * Unpacks an archive into a folder. If an entry would be written outside that folder, the whole operation fails and
   * nothing is written.
   */
  unzip(archive: string, folder: string): Promise<Outcome>;
  /** MD5 of a file, 32 lower-case hexadecimal digits. */
  md5(path: string): Promise<Outcome<{ digest: string }>>;
  size(path: string): Promise<Outcome<{ bytes: number }>>;
  /** The free space in bytes. */
  room(): Promise<number>;
  /** An address with which a page can show the file as a picture or video. Web addresses are returned unchanged. */
  address(path: string): string;
}

export interface HttpRequest {
  url: string;
  method?: 'get' | 'post';
  headers?: Record<string, string>;
  /** Form fields; records and lists in them are sent as JSON text. */
  values?: JsonRecord;
  /** Local files to upload, by form field. */
  files?: Record<string, string | string[]>;
  /** A body to send unchanged, in place of `values` and `files`. */
  body?: string;
  contentType?: string;
  /** Milliseconds; 0 waits without end. */
  timeout?: number;
  /** Called with the percentage during an upload. */
  onProgress?: (percent: number) => void;
  /** The name with which the request can be cancelled. */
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
  /** Downloads a file. If an earlier download of the same file was interrupted, it is continued. */
  download(request: {
    url: string;
    to: string;
    resume?: boolean;
    onProgress?: (percent: number) => void;
  }): Promise<Outcome<{ path: string }>>;
}

export interface Store {
  get(key: string): string | null;
  /**
   * False when the device could not keep the text, as the store is full or blocked. The text is then lost when the app
   * closes.
   */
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
  /** Answers without waiting, in the order of the names. */
  check(names: string[]): { name: string; granted: boolean }[];
  request(names: string[], code?: number): Promise<{ name: string; granted: boolean }[]>;
}

// ---------------------------------------------------------------------------------------------------------------------

export interface MediaItem {
  path: string;
  type: 'picture' | 'video';
  /** The duration of a video, in seconds. */
  duration?: number;
  bytes?: number;
}

export interface Media {
  /** Takes a picture or video with the camera, or lets the user choose up to `count` from the album. */
  pick(request: {
    from: 'camera' | 'album';
    type: 'picture' | 'video' | 'all';
    count?: number;
    /** For pictures: the longest side in pixels, and the quality from 0 to 100. */
    size?: number;
    quality?: number;
    /** For a new video. A phone with only one quality ignores this. */
    videoQuality?: 'low' | 'medium' | 'high';
  }): Promise<Outcome<{ items: MediaItem[] }>>;
  saveToAlbum(path: string): Promise<Outcome>;
  playVideo(request: { url: string; title?: string }): Promise<void>;
  crop(request: { path: string; width: number; height: number }): Promise<Outcome<{ path: string }>>;
}

export interface Scanner {
  /** Scans one code, on the full screen. */
  scan(): Promise<Outcome<{ code: string; type: 'qr' | 'bar' }>>;
  /** Opens a scanner inside the page's window, which reports one code after another until it is closed. */
  watch(request: { rect: Rectangle }, listener: (read: { code: string; type: 'qr' | 'bar' }) => void): ScanView;
  /** Draws the text as a QR code into a local file. */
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
  /** In metres. */
  accuracy?: number;
}

export interface Location {
  position(): Promise<Outcome<Position>>;
  /**
   * The address of a position, in the parts that the map service gives. A failure has the `code` of that service, and
   * may have no text.
   */
  address(at: Position): Promise<
    Outcome<{ address: string; province: string; city: string; district: string; street: string; number: string }> & {
      code?: number | 'NETWORK_ERROR';
    }
  >;
  /** Opens the device's map with the route to a place. */
  route(to: Position & { name?: string }): Promise<Outcome>;
}

export interface Phone {
  /** Passes the number to the phone's dialler. Whether the user really calls is reported only by `onCall`. */
  call(number: string): Promise<Outcome>;
  /** Reports calls while the app is open: a call rings, is answered, has ended. */
  onCall(listener: (state: 'ringing' | 'active' | 'ended') => void): Stop;
  /**
   * Opens the phone's app for messages with this text; `ok` only if the user says that she has sent the message. With
   * `silent` the phone sends it in the background, where its system allows that; `ok` only if it has gone out.
   */
  sms(request: { numbers: string[]; text: string; silent?: boolean }): Promise<Outcome>;
}

export interface Clipboard {
  write(text: string): Promise<Outcome>;
  read(): Promise<Outcome<{ text: string }>>;
}

export interface Share {
  /** Whether WeChat is installed, without waiting. */
  installed(): boolean;
  /** `ok` only if WeChat has reported the message as sent. `code` is WeChat's error code. */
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
    /** The app's key for WeChat; by default the one in the package. */
    apiKey?: string;
  }): Promise<Outcome & { code?: number }>;
}

export interface Push {
  /** From now on this device gets the messages that are sent to this alias, or to one of these tags. */
  register(request: { alias: string; tags: string[] }): Promise<Outcome>;
  unregister(): Promise<void>;
  /** Reports messages that arrive while the app is in front. Otherwise the device itself shows them as notifications. */
  onMessage(listener: (message: { title: string; text: string; extra: JsonRecord }) => void): Stop;
}

export interface Notifications {
  /**
   * Shows a notification of the app. When the user taps it, the event `noticeclicked` is sent with `extra`. `vibrate`:
   * milliseconds on and off.
   */
  post(request: { title: string; text: string; extra?: JsonRecord; vibrate?: number[] }): Promise<Outcome<{ id: string }>>;
  /** Removes one notification, or all. */
  cancel(id?: string): void;
  /** Sets the number on the app's icon. The phone also reports it to the push service. */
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
  /** Opens a document in the device's viewer for documents of its type. */
  open(path: string): Promise<Outcome>;
  /** For developers: shows the contents of a folder. */
  browseFiles(folder: string): void;
}

export interface Audio {
  play(path: string): Promise<Outcome>;
  stop(): void;
  record(): Promise<Outcome>;
  stopRecord(): Promise<Outcome<{ path: string; duration: number }>>;
}

/** The settings for live video. */
export interface LiveOptions {
  camera: 'back' | 'front';
  /** The best resolution to send. A phone whose camera can't reach it sends a lower one. */
  resolution: '540P' | '720P' | '1080P';
  frameRate: number;
  orientation: 'portrait' | 'landscape';
  /** Kilobits per second: at the start, on a good network, and at the least. */
  bitRate: number;
  targetBitRate: number;
  minBitRate: number;
  /** What to preserve on a poor network. */
  quality: 'resolution' | 'fluency';
  beauty: boolean;
  /** `professional` also recognises the faces in the picture. */
  beautyMode: 'normal' | 'professional';
  videoOnly: boolean;
  audioOnly: boolean;
}

export interface Live {
  /** Prepares camera and microphone. The picture is visible only after `preview`, and is sent only after `push`. */
  publisher(options: LiveOptions): Promise<Outcome<{ publisher: LivePublisher }>>;
  /**
   * A player in the page's window, below its frames. The picture is cropped to fill the rectangle; while there is none,
   * the page is visible there. `stopped` is reported when the stream or recording has ended, not when the page stops
   * it.
   */
  player(request: { rect: Rectangle }, listener: (state: 'playing' | 'stopped' | 'failed') => void): LivePlayer;
}

/** Sends live video. Settings that the phone's camera doesn't have are ignored. */
export interface LivePublisher {
  /** Shows the camera's picture in the page's window, below its frames. The picture is cropped to fill the rectangle. */
  preview(request: { rect: Rectangle }): Promise<Outcome>;
  /**
   * Starts sending; `ok` once the server accepts the stream. If the network fails for a while, the phone reconnects by
   * itself.
   */
  push(url: string): Promise<Outcome>;
  switchCamera(): void;
  setMute(muted: boolean): void;
  setFlash(on: boolean): void;
  setAutoFocus(on: boolean): void;
  setBeauty(on: boolean): void;
  /** Sets the strength of one part of the beauty filter, from 0 to 100. */
  setBeautyLevel(part: LiveBeauty, level: number): void;
  /** Ends the stream and the preview. */
  close(): void;
}

export type LiveBeauty = 'whitening' | 'smoothing' | 'ruddiness' | 'cheekPink' | 'thinFace' | 'shortFace' | 'bigEyes';

export interface LivePlayer {
  /** Plays the stream or recording; `ok` once it could be opened. A failure is also reported to the listener. */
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
  /** Closes the app. */
  close(): void;
  /** Starts the app again from its root page. */
  restart(): void;
  /** Removes cached files that are older than this number of days. */
  clearCache(days: number): Promise<void>;
  setRemoteDebugging(on: boolean): void;
}

declare global {
  /** Undefined only when a page runs outside the phone. */
  // eslint-disable-next-line no-var
  var device: Device;
}
