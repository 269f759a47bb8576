/*
 * Holds the writes of a conversation: a reply, a reaction and an internal note. The reply and the
 * note go through `addMessageAtOnce`, which puts the message into the cached thread first and
 * takes it out again if the request's callback rejects. The reply and the reaction also store the
 * window state that comes back with the answer, so the reply box can follow it without another
 * request.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { ShownFailure } from "@/kernel/api/failures";
import { readRecord, unwrapData } from "@/kernel/api/loose-values";
import { number, optional, parse, readAnswer, record, text } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { useWrite } from "@/kernel/form/useWrite";
import { addMessageAtOnce } from "@/messaging/message-at-once";
import { SupportMessage, supportThreadQuery } from "@/messaging/support-thread";
import { fansPath } from "../fans/fan-story";
import { workItemsPath } from "../work/work-items";
import { inboxPath, threadPath, windowStateQuery, WindowState, type ThreadParties } from "./inbox";

/**
 * The window state may be missing from an answer; the message's id, status and text may not.
 */
const ReplyAnswer = record({
  dm: record({ id: number, status: text, messageText: text }),
  windowState: optional(WindowState),
});

/** How networks say that they took a message and didn't pass it on. */
const REFUSED = /^(failed|refused|rejected|blocked|undelivered|error)/i;

/** Also what a reply settles elsewhere. */
const readsOf = (brandId: string) => ({
  path: [`${inboxPath(brandId)}/threads`, fansPath(brandId), workItemsPath(brandId)],
});

/**
 * An answer without a state leaves the cached one as it was. One that has it is parsed before it
 * goes into the cache under the key that the window query reads.
 */
const keepWindowState = (brandId: string, thread: ThreadParties, state: unknown) =>
  void (state && queryClient.setQueryData(windowStateQuery(brandId, thread).queryKey, parse(WindowState, state)));

/** Writes to the fan. The message shows at once, and is taken back if the network doesn't pass it on. */
export function useReplyToThread(brandId: string) {
  const { t } = useTranslation("socialInbox");
  return useWrite({
    isLetter: true,
    // `attempt` goes along with the request, so that a reply sent again after a lost answer can be
    // matched to the first and reaches the fan once.
    write({ thread, text: content }: { thread: ThreadParties; text: string }, attempt) {
      const message = { content, visibility: "public", audience: "both" } as const;
      // The order inside matters. The window state is stored before the status is checked, so a
      // refusal still updates it. A status such as "Failed" then throws although the request
      // itself succeeded, and that is what takes the message back.
      return addMessageAtOnce(supportThreadQuery(brandId, thread.id), message, async () => {
        const answer = await apiClient.post(`${threadPath(brandId, thread.id)}/reply`, { text: content }, attempt);
        const { dm, windowState } = readAnswer(ReplyAnswer, answer);
        keepWindowState(brandId, thread, windowState);
        if (REFUSED.test(dm.status)) throw new ShownFailure(t("errors.refused"));
        return { dmId: dm.id, status: dm.status, messageText: dm.messageText || content };
      });
    },
    refreshes: readsOf(brandId),
    failure: t("errors.replyFailed"),
    unclear: t("errors.replyUnclear"),
  });
}

/** The brand's heart on the fan's last message. */
export function useReactToThread(brandId: string) {
  const { t } = useTranslation("socialInbox");
  return useWrite({
    // `remove: true` takes the heart back. No paths are refreshed afterwards; only the window
    // state is updated.
    async write({ thread, remove }: { thread: ThreadParties; remove: boolean }, attempt) {
      const { data } = await apiClient.post(`${threadPath(brandId, thread.id)}/react`, { remove }, attempt);
      keepWindowState(brandId, thread, readRecord(unwrapData(data)).window_state);
    },
    failure: t("errors.reactionFailed"),
  });
}

export function useAddInboxNote(brandId: string) {
  const { t } = useTranslation("socialInbox");
  return useWrite({
    write({ threadId, content }: { threadId: string; content: string }, attempt) {
      // The private visibility is what makes the bubble draw this message as an internal note.
      const note = { content, visibility: "private", audience: "both" } as const;
      // The saved note is read as a full `SupportMessage`, so an answer of another shape counts as
      // a failure.
      return addMessageAtOnce(supportThreadQuery(brandId, threadId), note, async () =>
        readAnswer(
          SupportMessage,
          await apiClient.post(`${threadPath(brandId, threadId)}/notes`, { content }, attempt),
        ),
      );
    },
    refreshes: { path: `${inboxPath(brandId)}/threads` },
    success: t("toast.noteSaved"),
    failure: t("errors.noteFailed"),
  });
}
