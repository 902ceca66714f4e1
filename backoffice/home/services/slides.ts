import { service } from '../../server/service';

/** The pictures at the head of one edition's home tab: what each stands for, its text, and its colours. */
const slides = [
  { REF_ID: '6209', type: 6, title: '双旦满赠', text: '满一千，赠羊绒围巾', paint: '#8c2f2b', light: '#c8644e' },
  { REF_ID: '5001', type: 0, title: '新年陈列大赛', text: '上传照片，赢取金币', paint: '#27475e', light: '#4f7f9c' },
  { REF_ID: '5102', type: 2, title: '金牌导购之路', text: '三十天，十二节课', paint: '#3f5634', light: '#75935d' },
];

service('mira-service-mobile/api/mobile/carousel/query/carousel', { form: 'microservice', keys: 'depotId' }, ({ db }) =>
  slides.map(({ title, text, paint, light, ...row }) => {
    const COVER_IMG = `Attachment/slide${row.REF_ID}.svg`;
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 350 140"><path fill="${paint}" d="M0 0H350V140H0Z"/>
<circle cx="290" cy="30" r="84" fill="${light}" opacity=".55"/><circle cx="338" cy="118" r="62" fill="${light}"/>
<g fill="#fff" font-family="sans-serif"><text x="22" y="66" font-size="27" font-weight="600">${title}</text><text x="22" y="92" font-size="14" opacity=".85">${text}</text></g></svg>`;
    db.files.set(COVER_IMG, { type: 'image/svg+xml', content: Buffer.from(picture) });
    return { ...row, COVER_IMG, IMG_TYPE: 'attachment' };
  }),
);

/** A change of the user's role that he hasn't been told of: there is none. */
service('mira-service-mobile/api/mobile/msgnotify/show/rolemsg', { form: 'microservice', keys: '' }, () => ({}));
