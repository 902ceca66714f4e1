/**
 * Every icon of the app: its class and the drawing it shows, a name from the Phosphor set ("-fill" and "-bold" choose
 * the heavier cuts). A new icon is one line here; https://phosphoricons.com shows the names.
 *
 * Classes with a spoken name can also be shown by a style sheet: `content: var(--icon-check)`.
 */
export const icons: Record<string, string> = {
  // Controls
  'icon-back': 'caret-left-bold',
  'icon-right': 'caret-right-bold',
  'icon-up': 'caret-up-bold',
  'icon-down': 'caret-down-bold',
  'icon-close': 'x-bold',
  'icon-add': 'plus-bold',
  'icon-minus': 'minus-bold',
  'icon-check': 'check-bold',
  'icon-more': 'dots-three-bold',
  'icon-list': 'list-bold',
  'icon-search': 'magnifying-glass-bold',
  'icon-clear': 'x-circle-fill',
  'icon-filter': 'funnel',
  'icon-sort': 'caret-up-down-fill',
  'icon-sort-up': 'caret-up-fill',
  'icon-sort-down': 'caret-down-fill',
  'icon-refresh': 'arrow-clockwise-bold',
  'icon-edit': 'pencil-simple-line',
  'icon-delete': 'trash',
  'icon-copy': 'copy',
  'icon-link': 'link-simple',
  'icon-print': 'printer',
  'icon-eye': 'eye',
  'icon-eye-off': 'eye-slash',
  'icon-lock': 'lock-simple',
  'icon-forbid': 'prohibit',
  'icon-logout': 'sign-out',
  'icon-drag': 'dots-six-vertical-bold',
  'icon-all': 'squares-four',

  // States
  'icon-success': 'check-circle-fill',
  'icon-warning': 'warning-fill',
  'icon-danger': 'warning-octagon-fill',
  'icon-info': 'info-fill',
  'icon-waiting': 'clock-fill',
  'icon-empty': 'tray',
  'icon-offline': 'wifi-slash',
  'icon-trouble': 'cloud-warning',
  'icon-spinner': 'circle-notch-bold',
  'icon-rise': 'arrow-up-bold',
  'icon-fall': 'arrow-down-bold',
  'icon-level': 'minus-bold',

  // Things
  'icon-scan': 'scan',
  'icon-barcode': 'barcode',
  'icon-qr': 'qr-code',
  'icon-camera': 'camera',
  'icon-photo': 'image',
  'icon-video': 'video-camera',
  'icon-play': 'play-fill',
  'icon-microphone': 'microphone',
  'icon-microphone-off': 'microphone-slash',
  'icon-sound': 'speaker-high',
  'icon-sound-off': 'speaker-slash',
  'icon-camera-turn': 'camera-rotate',
  'icon-screen-turn': 'device-rotate',
  'icon-beauty': 'magic-wand',
  'icon-file': 'file-text',
  'icon-calendar': 'calendar-dots',
  'icon-clock': 'clock',
  'icon-location': 'map-pin',
  'icon-phone': 'phone',
  'icon-sms': 'chat-centered-text',
  'icon-wechat': 'wechat-logo',
  'icon-moments': 'aperture',
  'icon-message': 'chat-circle-dots',
  'icon-bell': 'bell',
  'icon-mail': 'envelope-simple',
  'icon-user': 'user',
  'icon-users': 'users',
  'icon-clerk': 'identification-badge',
  'icon-store': 'storefront',
  'icon-company': 'buildings',
  'icon-goods': 't-shirt',
  'icon-hanger': 'coat-hanger',
  'icon-bag': 'shopping-bag',
  'icon-cart': 'shopping-cart-simple',
  'icon-cashier': 'cash-register',
  'icon-receipt': 'receipt',
  'icon-order': 'clipboard-text',
  'icon-package': 'package',
  'icon-truck': 'truck',
  'icon-return': 'arrow-u-up-left',
  'icon-stock': 'warehouse',
  'icon-tag': 'tag',
  'icon-coupon': 'ticket',
  'icon-points': 'coins',
  'icon-wallet': 'wallet',
  'icon-card': 'credit-card',
  'icon-cash': 'money',
  'icon-gift': 'gift',
  'icon-cake': 'cake',
  'icon-heart': 'heart',
  'icon-heart-on': 'heart-fill',
  'icon-star': 'star',
  'icon-star-on': 'star-fill',
  'icon-like': 'thumbs-up',
  'icon-like-on': 'thumbs-up-fill',
  'icon-comment': 'chat-circle',
  'icon-share': 'share-network',
  'icon-target': 'target',
  'icon-chart': 'chart-bar',
  'icon-trend': 'trend-up',
  'icon-medal': 'medal',
  'icon-task': 'list-checks',
  'icon-study': 'graduation-cap',
  'icon-book': 'book-open',
  'icon-notice': 'megaphone-simple',
  'icon-question': 'question',
  'icon-settings': 'gear-six',
  'icon-sun': 'sun',

  // The main window's tabs, at rest and current
  'icon-e101': 'house',
  'icon-e102': 'house-fill',
  'icon-f508': 'chat-circle-text',
  'icon-f509': 'chat-circle-text-fill',
  'icon-eb38': 't-shirt',
  'icon-eb39': 't-shirt-fill',
  'icon-eb40': 'users',
  'icon-ec21': 'users-fill',
  'icon-ee29': 'clipboard-text',
  'icon-ee30': 'clipboard-text-fill',
  'icon-ee49': 'house-fill',
  'icon-ee51': 't-shirt-fill',
  'icon-ee53': 'users-fill',
  'icon-ee54': 'user-circle-fill',

  // Buttons of headers and pages
  'icon-f311': 'plus-bold', // add
  'icon-f314': 'share-network', // share
  'icon-f410': 'download-simple', // save a picture
  'icon-f005': 'paper-plane-tilt', // send a report
  'icon-f006': 'x-circle-fill', // take a photo off a post
  'icon-f008': 'qr-code', // download code of the app
  'icon-f012': 'dots-three-bold', // further operations
  'icon-f015': 'camera', // take a photo
  'icon-f610': 'gear-six', // settings
  'icon-eb27': 'funnel', // filter
  'icon-eb50': 'chat-circle-dots', // messages
  'icon-ff12': 'question', // questions that wait for an answer
  'icon-f510': 'thumbs-up-fill', // who praised
  'icon-ea31': 'caret-up-bold', // fold
  'icon-ea32': 'caret-down-bold', // unfold
  'icon-raise': 'caret-up-down-fill', // sort direction
  'icon-ee07': 'arrow-up-bold', // the rate rose
  'icon-ee08': 'arrow-down-bold', // the rate fell

  // What a clerk does for a member
  'icon-eb29': 'phone', // call
  'icon-eb30': 'chat-centered-text', // SMS
  'icon-eb34': 'wechat-logo', // WeChat
  'icon-f810': 'chat-teardrop-text', // WeChat template
  'icon-f802': 'chats', // SMS to many
  'icon-ec20': 'hand-heart', // care
  'icon-ec35': 'tag', // tag the member
  'icon-ed22': 'user-switch', // another clerk for the member

  // Kinds of members and of messages
  'icon-ec28': 'heart', // followed
  'icon-ec22': 'cake', // birthday
  'icon-ea28': 'shopping-bag', // bought lately
  'icon-e909': 'moon', // asleep
  'icon-ec23': 'calendar-heart', // service the whole year
  'icon-ec24': 'repeat', // return plan
  'icon-ec25': 'gift', // touch plan
  'icon-ec26': 'target', // month target
  'icon-ee31': 'list-checks', // care tasks
  'icon-ee48': 'clock-counter-clockwise', // records
  'icon-f712': 'sparkle', // new arrivals
  'icon-f912': 'megaphone-simple', // mall activity
  'icon-eb43': 'graduation-cap', // study
  'icon-ed58': 'exam', // online test
  'icon-ec48': 'wrench', // planned inspection: put right
  'icon-ec49': 'hammer', // free inspection: put right
  'icon-ec50': 'seal-check', // planned inspection: check again
  'icon-ec52': 'chat-circle-text', // free inspection: messages

  // Menu tiles
  'icon-ea35': 'ticket', // coupon use
  'icon-ea43': 'identification-card', // member archive
  'icon-ea48': 'clipboard-text', // tasks
  'icon-ea50': 'squares-four', // all menus
  'icon-ea51': 'broadcast', // live
  'icon-ea52': 'chart-donut', // completion rates
  'icon-ea53': 'identification-badge', // clerks
  'icon-eb52': 'chart-bar', // sales by brand
  'icon-ec09': 'package', // send goods, presale
  'icon-ed20': 'ranking', // sales ranking
  'icon-ed59': 'storefront', // outside shops
  'icon-ee25': 'user-list', // members to clerks
  'icon-f312': 'folder-simple', // menu group
  'icon-f511': 'stack', // batch requests
  'icon-fa07': 'medal', // gold coins
  'icon-fd01': 'chart-bar', // inspection results
  'icon-ff08': 'tray-arrow-down', // receive goods
};
