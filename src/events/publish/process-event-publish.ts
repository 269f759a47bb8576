/*
 * Takes one status change of an event from the caller's options to the notice the user sees. The
 * target status is settled first and the body shaped to fit it; then the caller's
 * `updateEventStatus` sends it, and on success the event is fetched again, announced and reported.
 * The busy state is switched off on success and on refusal alike.
 */
import { getFormat } from "@/kernel/format/useFormat";
import { getI18n } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { isProfileVerified } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";
import { notifySuccess } from "@/kernel/store/notices";

export type PublishStatus = "published" | "unpublished" | "scheduled";

export interface StatusChange {
  status?: PublishStatus;
  /** What the clocks at the venue show at the moment of publishing; empty clears a schedule. */
  scheduled_at?: string;
}

export interface PublishOptions {
  eventId: string | undefined;
  data?: StatusChange;
  /**
   * Outranked by `data.status`, and itself outranks `currentStatus`.
   */
  isPublish?: boolean;
  currentStatus?: string;
  updateEventStatus: ((eventId: string, status: PublishStatus, body: StatusChange) => Promise<unknown>) | undefined;
  fetchEvent?: (eventId: string) => Promise<unknown>;
  setLoading?: (isLoading: boolean) => void;
  onBefore?: () => void;
  onSuccess?: (status: PublishStatus, scheduledDate: string) => void;
  onFinally?: () => void;
  showSuccessMessages?: boolean;
}

/** Whether the user must prove who they are before they may change the event's status. */
export const needsIdentityCheck = (user: SessionUser | null, event: Pick<Event, "flagIsStripeConnected">): boolean =>
  !isProfileVerified(user?.verifyInfo) &&
  !getWhiteLabelConfig().global?.behavior?.skipIDVerificationStep &&
  !event.flagIsStripeConnected;

function nextStatus({ data, isPublish, currentStatus }: PublishOptions): PublishStatus {
  // Without `isPublish` the call works as a toggle: a missing or "unpublished" status leads to
  // publishing, while "draft", "scheduled" or "published" leads to "unpublished".
  const publishes = isPublish ?? (!currentStatus || currentStatus === "unpublished");
  return data?.status ?? (publishes ? "published" : "unpublished");
}

function announce(status: PublishStatus, date: string): void {
  notifySuccess(getI18n().t(`events:publish.${status}Success`, { date }), status === "scheduled" ? 5 : 3);
}

/** The one way in which screens change an event's status. A refusal is shown by `updateEventStatus`, not here. */
export async function processEventPublish(options: PublishOptions): Promise<void> {
  const { eventId, data, updateEventStatus, fetchEvent, setLoading, showSuccessMessages = true } = options;
  // Both checks come before any callback, so a call that fails here rejects without having set the
  // busy state.
  if (!eventId) throw new Error("processEventPublish: eventId is required");
  if (!updateEventStatus) throw new Error("processEventPublish: updateEventStatus is required");

  const status = nextStatus(options);
  // Publishing at once also clears a schedule, even when `data` brings a `scheduled_at`. The
  // spread leaves the caller's object as it was.
  const body = status === "published" ? { ...data, scheduled_at: "" } : { ...data };
  const date = status === "scheduled" ? getFormat().venueTime(body.scheduled_at) : "";

  options.onBefore?.();
  setLoading?.(true);
  try {
    // A rejection becomes `false`, so callers don't see it as an error; the value of a successful
    // request is dropped.
    const isChanged = await updateEventStatus(eventId, status, body).then(
      () => true,
      () => false,
    );
    if (!isChanged) return;
    // The status has changed by now, so a failed refetch must not turn the success into a failure.
    await fetchEvent?.(eventId).catch(() => {});
    if (showSuccessMessages) announce(status, date);
    options.onSuccess?.(status, date);
  } finally {
    // Also reached by the early return above.
    setLoading?.(false);
    options.onFinally?.();
  }
}
