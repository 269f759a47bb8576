import type { Event } from "@/kernel/events/event";
import { failureStatus } from "@/kernel/api/failures";
import { FETCH_EVENT, UPDATE_EVENT } from "@/kernel/events/event-actions";
import { showToast } from "@/kit/popups/toast";

/** Saves some of an event's settings and says so. A failure is shown as a toast, and passed on. */
export function useSaveEvent({ id, version }: Event) {
  return async (attributes: Partial<Event>, success: string): Promise<Event> => {
    try {
      const saved = await UPDATE_EVENT(id, { attributes: { ...attributes, version } });
      showToast(success);
      return saved;
    } catch (failure) {
      // The next try then starts from the colleague's version.
      if (failureStatus(failure) === 409) await FETCH_EVENT(id).catch(() => {});
      throw failure;
    }
  };
}
