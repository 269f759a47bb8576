/*
 * Holds the support inbox's requests: the paged list of threads, and hooks for adding a note,
 * changing a thread's state, exporting it as text and opening a request. The hooks that post
 * refresh the brand's threads path afterwards, which brings the list up to date. The export only
 * reads, so it refreshes nothing.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { contentOf, readAnswer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { saveBlob } from "@/kernel/downloads/save-file";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { addMessageAtOnce } from "../message-at-once";
import { SupportMessage, SupportThread, SupportThreadDetail } from "../support-thread";
import { supportThreadPath, supportThreadQuery, supportThreadsPath } from "../support-thread";
import { buildSupportTranscript } from "./support-transcript";

export const SUPPORT_MESSAGE_MAX = 5000;
export const SUPPORT_SUBJECT_MAX = 200;
export const SUPPORT_BODY_MAX = 5000;

export const supportThreadsQuery = (brandId: string) =>
  pagedQuery({
    path: supportThreadsPath(brandId),
    of: SupportThread,
    at: "threads",
    names: { per_page: "limit", assignee: "assigned_to" },
    // "all" is a tab and not a status the server is asked for, so it is dropped: `{ status: "all",
    // channel: "sms" }` becomes `{ channel: "sms" }`, while "active" is sent as it is.
    toParams: ({ status, ...rest }) => ({ ...rest, ...(status !== "all" && { status }) }),
  });

export type NoteInput = Pick<SupportMessage, "content" | "visibility" | "audience">;

export function useAddSupportNote(brandId: string, threadId: string) {
  const { t } = useTranslation("supportInbox");
  return useWrite({
    isLetter: true,
    // The post is handed over as a callback together with the open thread's query, so that the
    // message can be shown before the answer is there. The input goes out unchanged: trimming is
    // up to the caller.
    write: (input: NoteInput, attempt) =>
      addMessageAtOnce(supportThreadQuery(brandId, threadId), input, async () =>
        readAnswer(
          SupportMessage,
          await apiClient.post(`${supportThreadPath(brandId, threadId)}/notes`, input, attempt),
        ),
      ),
    refreshes: { path: supportThreadsPath(brandId) },
    failure: t("toast.sendFailed"),
  });
}

/**
 * `path` is the last part of the address and whatever stands beside it becomes the request body.
 * The key also names the success text, so a new action needs a `toast.` translation.
 */
const ACTIONS = {
  markPending: { path: "mark-pending" },
  markResolved: { path: "mark-resolved" },
  reopen: { path: "reopen" },
  resumeNotifications: { path: "resume-notifications" },
  handOver: { path: "reassign", assignee: "ksr_support" },
  takeBack: { path: "reassign", assignee: "brand" },
};
export type ThreadAction = keyof typeof ACTIONS;

export function useThreadAction(brandId: string, threadId: string) {
  const { t } = useTranslation("supportInbox");
  return useWrite({
    write(action: ThreadAction, attempt) {
      // `handOver` posts `{ assignee: "ksr_support" }` to `…/reassign`; `reopen` posts an empty
      // object to `…/reopen`.
      const { path, ...body } = ACTIONS[action];
      return apiClient.post(`${supportThreadPath(brandId, threadId)}/${path}`, body, attempt);
    },
    refreshes: { path: supportThreadsPath(brandId) },
    success: (_, action) => t(`toast.${action}`),
    failure: t("toast.actionFailed"),
  });
}

export function useExportSupportThread(brandId: string, forStaff: boolean) {
  const { t } = useTranslation("supportInbox");
  const format = useFormat();
  return useWrite({
    async write(detail: SupportThreadDetail) {
      // The file is built and saved only after this answer, so a failed request leaves no partial
      // download. Thread 7 is saved as `conversation-7.txt`.
      const { data } = await apiClient.get(`${supportThreadPath(brandId, detail.id)}/export`);
      const transcript = buildSupportTranscript(detail, contentOf(data), forStaff, (time) => format.moment(time));
      saveBlob(new Blob([transcript], { type: "text/plain;charset=utf-8" }), `conversation-${detail.id}.txt`);
    },
    success: t("toast.exported"),
    failure: t("toast.exportFailed"),
  });
}

export type SupportRequestInput = Pick<SupportThread, "subject" | "priority"> & { body: string };

export function useOpenSupportRequest(brandId: string, onCreated: (thread: SupportThread) => void) {
  const { t } = useTranslation("supportInbox", { keyPrefix: "getHelp" });
  return useWrite({
    async write({ subject, body, priority }: SupportRequestInput, attempt) {
      // A normal priority is left out of the request; " Payout " with priority "normal" is sent as
      // subject "Payout" and the body alone.
      const request = { subject: subject.trim(), body: body.trim(), ...(priority !== "normal" && { priority }) };
      return readAnswer(SupportThreadDetail, await apiClient.post(supportThreadsPath(brandId), request, attempt));
    },
    onSuccess: onCreated,
    refreshes: { path: supportThreadsPath(brandId) },
    success: t("success"),
    failure: t("failed"),
  });
}
