// Lines that stand for a style in one colour, as the line templates draw them.
import { getTemplateHtml, type ServerRecord, Vek } from 'core';
import { rowsOf, text } from 'kit';
import { withoutCode } from '../shared/matrix';

/** Some rows tell the colour's id only in front of its name: "[008]墨绿". */
export function colorOf(line: ServerRecord): { id: string; name: string } {
  const [id, name] = [text(line, 'COLOR_ID'), text(line, 'COLOR_NAME')];
  if (id) return { id, name: withoutCode(name, id) };
  const [, code = name, rest = name] = /^\[([^[\]]+)\](\S+)$/.exec(name) ?? [];
  return { id: code, name: rest };
}

/** What a line template shows besides the record's own fields. The sizes are drawn here if the line contains them. */
export function lineFields(this: { tmpl_item?: string }, line: ServerRecord): ServerRecord {
  const { id, name } = colorOf(line);
  const sizes = rowsOf(Vek.getVal(line, 'SIZES', '1')).map((size) => ({ ...size, COLOR_ID: id, COLOR_NAME: name }));
  return { COLOR_ID: id, COLOR_NAME: name, SIZES: getTemplateHtml(this.tmpl_item ?? '', sizes) };
}
