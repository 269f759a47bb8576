/*
 * Gives the page one write for each step in the life of a file request. Paths are built from the
 * event in the workspace, then the request, then the team's target. Accepting and sending back
 * also name the latest file that the user had in view, so that a decision can't silently fall on
 * one that came in later. All but `openFile` refresh the list of requests once they are done.
 */
import { apiClient } from "@/kernel/api/api-client";
import { fileAddress } from "@/kernel/api/file-address";
import { readAnswer, record, text } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { FileRequest, RequestTarget } from "./file-requests";

interface OfTarget {
  target: RequestTarget;
}

const FileLink = record({ url: text });

/** What can be done with a request, and with each team's answer to it. */
export function useFileRequestMutations() {
  const { t, errorMessage: failure } = useFileRequestLabels();
  const path = `event/${useWorkspace().eventId}/file-requests`;
  // Spread into the writes that change something, so that they refresh the same path and word
  // their errors alike.
  const shared = { refreshes: { path }, failure };
  // A target knows its own request, so callers hand over the target alone.
  const pathOf = ({ requestId, id }: RequestTarget) => `${path}/${requestId}/targets/${id}`;
  /** The file that the user has looked at: another may have come since. */
  const seenIn = ({ files: [latest] }: RequestTarget) => ({ document_id: latest && Number(latest.documentId) });
  return {
    close: useWrite({
      ...shared,
      write: ({ id }: FileRequest, attempt) => apiClient.post(`${path}/${id}/close`, {}, attempt),
      success: t("toasts.closed"),
    }),
    reopen: useWrite({
      ...shared,
      write: ({ id }: FileRequest, attempt) => apiClient.post(`${path}/${id}/reopen`, {}, attempt),
      success: t("toasts.reopened"),
    }),
    /** The "request" goes to those who haven't got it yet, and a "reminder" to the others. */
    remind: useWrite({
      ...shared,
      isLetter: true,
      // Ids are text on this side and numbers in the body: ["1", "2"] is sent as [1, 2].
      write: (
        { requestId, targetIds, kind }: { requestId: string; targetIds: string[]; kind: "request" | "reminder" },
        attempt,
      ) => apiClient.post(`${path}/${requestId}/remind`, { target_ids: targetIds.map(Number), kind }, attempt),
      success: (_, { kind }) => t(kind === "request" ? "toasts.sent" : "toasts.reminded"),
    }),
    accept: useWrite({
      ...shared,
      // An empty date field gives "", which is sent as null, meaning no expiry day.
      write: ({ target, expiresOn }: OfTarget & { expiresOn: string }, attempt) =>
        apiClient.post(`${pathOf(target)}/accept`, { ...seenIn(target), expires_on: expiresOn || null }, attempt),
      success: t("toasts.accepted"),
    }),
    sendBack: useWrite({
      ...shared,
      isLetter: true,
      write: ({ target, reason }: OfTarget & { reason: string }, attempt) =>
        apiClient.post(`${pathOf(target)}/send-back`, { ...seenIn(target), reason }, attempt),
      success: t("toasts.sentBack"),
    }),
    moreTime: useWrite({
      ...shared,
      write: ({ target, dueAt }: OfTarget & { dueAt: string | null }, attempt) =>
        apiClient.post(`${pathOf(target)}/more-time`, { due_at: dueAt }, attempt),
      success: t("toasts.moreTime"),
    }),
    addFile: useWrite({
      ...shared,
      write({ target, file, expiresOn }: OfTarget & { file: File; expiresOn: string }, attempt) {
        const form = new FormData();
        form.append("file", file);
        // Left out when empty, so that the form has no blank date in it.
        if (expiresOn) form.append("expires_on", expiresOn);
        return apiClient.post(`${pathOf(target)}/files`, form, attempt);
      },
      success: t("toasts.fileAdded"),
    }),
    openFile: useWrite({
      failure,
      // Only reads, which is why it takes no `attempt` and refreshes nothing. It goes through
      // `useWrite` for the shared handling of errors.
      write: async ({ target, documentId }: OfTarget & { documentId: string }) =>
        readAnswer(FileLink, await apiClient.get(`${pathOf(target)}/files/${documentId}`)),
      onSuccess({ url }) {
        // Without a usable address nothing is opened and the page stays as it is.
        const address = fileAddress(url);
        // A download, which leaves the page open.
        if (address) location.assign(address);
      },
    }),
  };
}
