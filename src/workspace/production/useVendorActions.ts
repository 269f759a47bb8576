/*
 * Gives a vendor thread its three actions: sending a letter, accepting a quote and declining. In a
 * live workspace each is posted to the server and the threads are read again; in the demonstration
 * the same action changes the thread locally. `useWrite` runs either one and brings the toasts,
 * the failure texts and the question beforehand. Callers pass the version the user has read, so
 * that the server can refuse an outdated decision.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { isConflictError } from "@/kernel/api/http-errors";
import { toSnakeCase } from "@/kernel/api/record";
import { newRequestKey } from "@/kernel/api/request-key";
import { useWrite } from "@/kernel/form/useWrite";
import { describeEventManagementFailure } from "../describe-failure";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { vendorThreads, type VendorThread } from "./vendor-threads";

export interface VendorLetter {
  vendorEmail: string;
  subject: string;
  body: string;
}

/** Without the thread, which a lost answer may have changed: the same letter again is the same request. */
type VendorAction = {
  /** The thread's, as the user has read it. Nothing is sent where it has changed since. */
  version?: number;
} & ({ action: "escalate"; letter: VendorLetter } | { action: "confirm" | "decline" });

/**
 * Used by the demonstration only. In a live workspace the status comes from the server.
 */
const STATUS_AFTER = { escalate: "awaiting_vendor", confirm: "confirmed", decline: "declined" };

/** Writes to a vendor, and settles whether they get the job. The screen places the `dialog`. */
export function useVendorActions(thread: VendorThread) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production" });
  const { eventId, isLive } = useWorkspace();
  const { change } = useCollection(vendorThreads);
  const path = `event/${eventId}/vendor-threads`;
  const { vendorName: name } = thread;

  /** The demonstration sends nothing. */
  function actHere(asked: VendorAction): Promise<VendorThread> {
    const { action } = asked;
    const now = new Date().toISOString();
    // Only a letter adds a message; accepting and declining leave the conversation as it is. All
    // three clear the draft.
    const sent =
      action === "escalate" ? [{ id: newRequestKey(), fromName: t("you"), sentAt: now, body: asked.letter.body }] : [];
    return change(thread, {
      status: STATUS_AFTER[action],
      draft: null,
      lastMessageAt: now,
      messages: [...thread.messages, ...sent],
    });
  }

  return useWrite({
    write(asked: VendorAction, attempt): Promise<unknown> {
      if (!isLive) return actHere(asked);
      const { action, version } = asked;
      const letter = action === "escalate" ? toSnakeCase(asked.letter) : {};
      return apiClient.post(`${path}/${thread.id}/${action}`, { ...letter, expected_version: version }, attempt);
    },
    refreshes: isLive ? { path } : undefined,
    success: (_, { action }) => t(`toasts.${action}`, { name }),
    // A conflict means that the thread has changed since the version that was sent, so it gets a
    // text of its own that names the vendor.
    failure: (failure) =>
      isConflictError(failure) ? t("changedMeanwhile", { name }) : describeEventManagementFailure(failure),
    // A letter goes out without a question. For the rest, the wording depends on whether the
    // vendor has heard of the job. The status counts beside the messages, because a thread from
    // the list may not carry its messages: one that is awaiting the vendor counts as told even
    // with an empty list.
    confirm({ action }) {
      if (action === "escalate") return undefined;
      const isTold = thread.messages.length > 0 || thread.status !== "drafting";
      return {
        title: t(`${action}.title`, { name }),
        message: isTold ? t(`${action}.message`) : t("decline.untold"),
        confirmLabel: t(`${action}.label`),
        tone: action === "decline" ? "danger" : "default",
      };
    },
  });
}
