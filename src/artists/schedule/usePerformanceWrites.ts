/*
 * Changes and removes sets through the collection of programme items. A set is first matched by id
 * to its row in the loaded collection; the write goes to that row, and its promise goes to one
 * helper that reports success. A set without a loaded row is passed over silently.
 */
import { useTranslation } from "react-i18next";
import { notifySuccess } from "@/kernel/store/notices";
import { useCollection } from "@/workspace/useCollection";
import { itemTimesOf, programmingItems, type TimeSlotRecord } from "../programming-items";

export function usePerformanceWrites() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule.toasts" });
  const { rows, change, remove } = useCollection(programmingItems);
  // A rejected write raises no notice here, and the empty handler keeps it from becoming an
  // unhandled rejection. Callers get nothing to await.
  const told = (outcome: Promise<unknown>, text: string) =>
    void outcome.then(
      () => notifySuccess(text),
      () => {},
    );
  const itemOf = (slot: TimeSlotRecord) => rows.find(({ id }) => id === slot.id);
  return {
    /** Moves a set to the times and date that it carries. */
    updateTimeSlot(slot: TimeSlotRecord) {
      const item = itemOf(slot);
      if (item) told(change(item, itemTimesOf(slot)), t("updated"));
    },
    deleteTimeSlot(slot: TimeSlotRecord) {
      const item = itemOf(slot);
      if (item) told(remove(item), t("removed"));
    },
  };
}
