/*
 * Sends removals of slots, groups or dates and follows each until its slots have left the list. An
 * accepted request starts a series of reloads, each with a check of the shown ids shortly after
 * it; the first check that finds them gone, or the last one, ends the wait with a toast. A refused
 * request ends it at once. One set of timers and one pending state are shared, so the hook follows
 * a single removal at a time.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureMessage } from "@/kernel/api/failures";
import { showToast } from "@/kit/popups/toast";

/** When the list is loaded again, in milliseconds after a removal was accepted. The last ends the waiting. */
const SCHEDULE = [400, 1500, 3000, 6000, 10_000];
/**
 * Gives a reload time to arrive before the ids are read, so checks fall at 1000, 2100, 3600, 6600
 * and 10,600 ms.
 */
const CHECK_AFTER_MS = 600;
const HAS_SALES = /have sales/i;

interface Pending {
  scope: "slots" | "group" | "date";
  /**
   * Stays empty for a group or a date, where the check asks for an empty list instead.
   */
  slotIds: readonly string[];
}

/** Removes time slots. The server does so in the background, so the list is watched until they have gone. */
export function useTimeSlotRemoval(eventId: string, reconcile: () => unknown, getShownIds: () => readonly string[]) {
  const { t } = useTranslation("events", { keyPrefix: "ticket.timeSlots.delete" });
  const [pending, setPending] = useState<Pending | null>(null);
  const timers = useRef<ReturnType<typeof setTimeout>[]>([]);
  // Also tells whether the component is still mounted: null after unmounting.
  const table = useRef<{ reconcile: typeof reconcile; getShownIds: typeof getShownIds } | null>(null);

  // Without a dependency list this runs after every commit, so timers set earlier still call the
  // newest callbacks.
  useEffect(() => {
    table.current = { reconcile, getShownIds };
  });
  useEffect(() => {
    // The array is emptied in place and never replaced, so this reference also covers timers added
    // later.
    const scheduled = timers.current;
    return () => {
      table.current = null;
      scheduled.splice(0).forEach(clearTimeout);
    };
  }, []);

  const cancelTimers = () => timers.current.splice(0).forEach(clearTimeout);

  function finish(...toast: Parameters<typeof showToast>) {
    cancelTimers();
    if (!table.current) return;
    setPending(null);
    showToast(...toast);
  }

  function watch(isGone: (shown: readonly string[]) => boolean, success: string) {
    cancelTimers();
    for (const delay of SCHEDULE) {
      const check = () => {
        if (isGone(table.current?.getShownIds() ?? [])) finish(success);
        else if (delay === SCHEDULE.at(-1)) finish(t("stillProcessing"), "info");
      };
      timers.current.push(
        setTimeout(() => table.current?.reconcile(), delay),
        setTimeout(check, delay + CHECK_AFTER_MS),
      );
    }
  }

  async function remove(what: Pending, request: Promise<unknown>, success: string) {
    setPending(what);
    try {
      await request;
    } catch (failure) {
      const message = failureMessage(failure, t("failed"));
      // `finish` clears all timers, so the follow-up reload has to be scheduled after it.
      finish(HAS_SALES.test(message) ? t("blockedBySales") : message, "error");
      // They may be going all the same.
      timers.current.push(setTimeout(() => table.current?.reconcile(), SCHEDULE[2]));
      return;
    }
    // Unmounting during the request has already cleared the timers; new ones must not start.
    if (!table.current) return;
    watch(
      (shown) => (what.scope === "slots" ? !shown.some((id) => what.slotIds.includes(id)) : !shown.length),
      success,
    );
  }

  return {
    pendingSlotIds: pending?.slotIds ?? [],
    pendingScope: pending?.scope ?? null,
    isDeleting: pending !== null,
    async deleteSlots(slotIds: readonly string[]) {
      if (!slotIds.length) return;
      const request = apiClient.delete(`event/${eventId}/time-slots`, { data: { data: { attributes: { slotIds } } } });
      await remove({ scope: "slots", slotIds }, request, t("slotsRemoved", { count: slotIds.length }));
    },
    async deleteGroup(groupIds: readonly string[], group: string) {
      if (!groupIds.length) return;
      // The requests run side by side. One refusal rejects the whole, though the others may still
      // succeed.
      const requests = groupIds.map((id) => apiClient.delete(`event/${eventId}/time-slot-groups/${id}`));
      await remove({ scope: "group", slotIds: [] }, Promise.all(requests), t("groupRemoved", { group }));
    },
    /** `date` is a day as the API writes it; `label` is how the user reads it. */
    async deleteDate(date: string, label = date) {
      const request = apiClient.delete(`event/${eventId}/time-slot-dates/${date}`);
      await remove({ scope: "date", slotIds: [] }, request, t("dateRemoved", { date: label }));
    },
  };
}
