/*
 * Holds the state of the status dialogs and sends the changes they confirm. Each action goes
 * through one function, which posts to the event's path, announces success, awaits the caller's
 * refresh and then closes the dialog. The hook returns these actions together with the open step,
 * the loading flag and the flags that tell which actions are disabled.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { isEventCancelled } from "@/kernel/events/event-time";
import type { SessionUser } from "@/kernel/session/session-user";
import { notifySuccess, reportApiError } from "@/kernel/store/notices";
import type { Event } from "@/kernel/events/event";
import { REMOVE_POSTPONEMENT, toPostponePayload, type PostponementValues } from "./postponement";

/** The dialog that is open; the postponement's values wait in its confirmation. */
export type StatusStep =
  | { name: "cancel" | "reinstate" | "postpone" | "removePostponed" | "disclose" }
  | { name: "confirmPostpone"; values: PostponementValues };

export function statusRules(event: Event, user: Pick<SessionUser, "capabilities"> | null) {
  const eventCancelled = isEventCancelled(event);
  // An event of the outside ticketing system is cancelled and moved there.
  const isLocked = !!event.flagFundsRemitted || eventCancelled || !!event.isPlxEvent;
  // Removing a postponement also needs one to exist. Reinstating depends on the user's capability
  // alone, since a cancelled event is locked and the lock would rule it out.
  return {
    eventCancelled,
    eventPostponed: !!event.flagPostponed,
    cancelDisabled: isLocked,
    postponeDisabled: isLocked,
    discloseDisabled: isLocked,
    removePostponedDisabled: isLocked || !event.flagPostponed,
    canReinstate: !!user?.capabilities?.includes("event_status:reinstate"),
  };
}

export function useEventStatusActions(event: Event, user: SessionUser | null, onStatusChanged: () => Promise<unknown>) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions" });
  const [step, setStep] = useState<StatusStep | null>(null);
  const [isLoading, setLoading] = useState(false);

  // Without attributes an empty object is sent, as for cancelling and disclosing. The refresh is
  // awaited within the `try`, so its failure is reported too, after the success notice, and
  // `isLoading` stays true until it has settled.
  async function run(path: string, successKey: string, attributes: object = {}) {
    setLoading(true);
    try {
      await apiClient.post(`events/${event.id}/${path}/`, { data: { attributes } });
      notifySuccess(t(successKey), 3);
      await onStatusChanged();
    } catch (failure) {
      reportApiError(failure);
    }
    // Reached after success and failure alike, because the `catch` doesn't rethrow. Clearing the
    // step also drops the values that waited in the confirmation.
    setLoading(false);
    setStep(null);
  }

  return {
    ...statusRules(event, user),
    step,
    setStep,
    isLoading,
    cancel: () => run("cancel", "cancelSuccess"),
    reinstate: (flagInvalidateResaleInvitations: boolean) =>
      run("reinstate", "reinstateSuccess", { flagInvalidateResaleInvitations }),
    postpone: (values: PostponementValues) => run("postpone", "postponeSuccess", toPostponePayload(values)),
    // Shares its path with postponing; only `flagPostponed: false` in the attributes tells the two
    // apart.
    removePostponed: () => run("postpone", "removePostponedSuccess", REMOVE_POSTPONEMENT),
    disclose: () => run("disclose-date", "discloseSuccess"),
  };
}

export type StatusActions = ReturnType<typeof useEventStatusActions>;
