/*
 * Turns stored display records into the field names that the services send out. The functions only
 * read: itemRow joins an item with the progress and effects that a report holds for it, and passes
 * its photos and videos through mediumRow. The other functions map one record each, and itemsOf
 * picks a task's items in table order.
 */
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { DisplayItem, DisplayMedium, DisplayReport, DisplayTask } from './tables/displayTasks';
import { uploadState } from './workflow';

/**
 * Picks three fields by name, so the itemId and sampleId of a store's effect are not sent.
 */
export const mediumRow = ({ id, type, path }: DisplayMedium) => ({ effectId: id, type, url: path });

export const itemsOf = (db: Database, taskId: string): DisplayItem[] => db.displayItems.filter((one) => one.taskId === taskId);

/**
 * The report's store and user must both exist, since the lookups are asserted. The date loses its
 * seconds: "2024-05-01 09:40:00" becomes "2024-05-01 09:40".
 */
export function reportRow(db: Database, report: DisplayReport) {
  const [store, user] = [byId(db.stores, report.storeId)!, byId(db.users, report.userId)!];
  return {
    reportId: report.id,
    departmentId: store.id,
    departmentName: store.name,
    departmentUserId: store.code,
    userName: user.name,
    userMobile: user.mobile,
    reportDate: report.date.slice(0, 16),
    rejectNum: report.rejections,
    resultState: report.state,
    state: report.rounds.length ? 1 : 0,
    reviewSequence: report.rounds.length,
  };
}

/** An item of a display task, with what the store of the report has done about the item. */
export function itemRow(item: DisplayItem, report?: DisplayReport) {
  // Without a report, the item still gets a full row with state "0", no rejections and no photos.
  const progress = report?.items.find(({ itemId }) => itemId === item.id);
  const effects = report?.effects.filter(({ itemId }) => itemId === item.id) ?? [];
  // Sorts the item's effects by where they belong: a sample's id, or "-1" for the item as a whole.
  const effectsAt = (place: string) => effects.filter(({ sampleId }) => sampleId === place).map(mediumRow);
  return {
    itemId: item.id,
    itemName: item.name,
    itemDes: item.text,
    uploadType: item.takes,
    remark: progress?.remark ?? '',
    resultState: progress?.state ?? '0',
    rejectNum: progress?.rejections ?? 0,
    updateState: uploadState(item, effects),
    taskItemImg: item.samples.map(({ id, type, content }) => ({
      imgId: id,
      type,
      ...(type === '2' ? { content } : { url: content }),
      reportEftImg: effectsAt(id),
    })),
    reportEftImg: effectsAt('-1'),
  };
}

export const taskRow = ({ id, title, text, kind, begin, end }: DisplayTask) => ({
  taskId: id,
  taskTitle: title,
  taskDes: text,
  taskType: kind,
  begDate: begin,
  endDate: end,
});
