/*
 * Times getTemplateHtml on 1000 made-up rows, once with placeholders spelled like the row keys and
 * once in capitals, against a hand-written loop as the baseline.
 */
import { getTemplateHtml } from '/work/main/app/core/services/rows';
const rows = Array.from({length:1000},(_, i)=>({vip_id:'m'+i, vip_name:'王晓梅'+i, mobile:'1380013'+(1000+i), card_name:'金卡', integral:String(i*7), a:1,b:2,c:3,d:4,e:5}));
const template = '<div class="row" tap="open"><b class="row-title">${vip_name}</b><p class="row-line">${mobile} ${card_name}</p><span class="figure">${integral}</span></div>';
/**
 * Turns `${vip_name}` into `${VIP_NAME}`, which equals no row key exactly.
 */
const upper = template.replace(/\$\{(\w+)\}/g, (_, k) => '${'+k.toUpperCase()+'}');
/**
 * Works in a single pass, so the & of an inserted &#60; isn't escaped again.
 */
const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
const loop = () => rows.map((row) => `<div class="row" tap="open"><b class="row-title">${escape(row.vip_name)}</b><p class="row-line">${escape(row.mobile)} ${escape(row.card_name)}</p><span class="figure">${escape(row.integral)}</span></div>`).join('');
/**
 * Index 100 of the 200 ascending times is the upper median, which a few slow runs hardly shift.
 */
const time = (work: () => string) => { const runs = Array.from({length:200},()=>{const s=performance.now(); work(); return performance.now()-s}); return runs.sort((a,b)=>a-b)[100]; };
for (let i=0;i<3;i++) console.log({loop: time(loop), same: time(()=>getTemplateHtml(template, rows)), upper: time(()=>getTemplateHtml(upper, rows))});
