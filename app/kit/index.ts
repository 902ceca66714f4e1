/** The pieces that pages are made of: `import { list, save } from 'kit'`. A page carries only those that it imports. */
export { figure, flag, money, number, oneOrMany, recordOf, rowsOf, text } from './reading';
export { dayOf, nextYear, shortTime, timeOf, today } from './days';
export { failureBlock, request, retryAll, worded } from './request';
export { heedWindow, isSending, keepOpen, onDoubt } from './changes';
export { because, type LookUp, save } from './save';
export { covered } from './covered';
export { readFirst } from './readFirst';
export { catchUp, mayReplace } from './replacing';
export { mayLeave } from './leaving';

export { list, type List, type Loaded } from './list/list';
export { onPull } from './list/readingAnew';
export { noteDay, onNewDay } from './list/newDay';
export { record } from './list/record';
export { type Order, sortBar } from './list/sortBar';

export { filterPanel } from './filter/panel';
export { createGroup as createFilterGroup, type FilterAnswer, type FilterGroup, type FilterValue } from './filter/group';
export * as FilterParts from './filter/parts';

export { createCodeBox, type CodeBox } from './inputs/code';
export { createMonth, datesOfWeeks, type Month, type MonthOptions } from './inputs/month';

export * as form from './form/form';

export { mediaField, type MediaField } from './media/field';
export { mediaGrid } from './media/grid';
export { type Media, mediaOf } from './media/tiles';
export { startCarousel } from './media/slides';
export { startWriting } from './media/writing';

export { oneAtATime } from './oneAtATime';
export { queue } from './queue';
export { inTime, whileAlive } from './inTime';
export { latest } from './latest';
export * as Header from './header';
export * as PopUp from './popup';

export { draw } from './draw';
export { isInFront } from './inFront';
export { onceInSight } from './inSight';
export { stars } from './stars';
export { ring } from './ring';
export { sliceColors } from './sliceColors';
export { stateLook } from './stateLook';
export { cleanMarkup } from './richText/clean';
export { richText } from './richText/richText';
