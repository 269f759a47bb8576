import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { parseUtc } from "@/kit/values/parse-utc";

/** Under a comment for all to read, as a direct message to whoever wrote it, or to a mention. */
export type ReplyMode = "reply" | "privateReply" | "mentionReply";

const ADDRESSES: Record<ReplyMode, [kind: string, action: string]> = {
  reply: ["comments", "reply"],
  privateReply: ["comments", "private-reply"],
  mentionReply: ["mentions", "reply"],
};

export const PRIVATE_REPLY_MAX_CHARS = 1000;
const DM_WINDOW_DAYS = 7;
const DAY_MS = 86_400_000;

/** For how many days whoever wrote a comment can still be messaged in answer to it; 0 once it is too late. */
export function dmWindowDaysLeft(comment: { commentedAt: string; isDmWindowOpen: boolean }, now = Date.now()): number {
  const left = parseUtc(comment.commentedAt).getTime() + DM_WINDOW_DAYS * DAY_MS - now;
  return comment.isDmWindowOpen && left > 0 ? Math.ceil(left / DAY_MS) : 0;
}

export function canSendReply(mode: ReplyMode, text: string): boolean {
  const used = text.trim().length;
  return used > 0 && (mode !== "privateReply" || used <= PRIVATE_REPLY_MAX_CHARS);
}

interface Reply {
  mode: ReplyMode;
  /** The comment or the mention. */
  subjectId: string | number;
  text: string;
}

/** Answers a fan. Its words stand in the `socialActivity` catalogue. */
export function useReply(brandId: string) {
  const { t } = useTranslation("socialActivity", { keyPrefix: "reply" });
  const social = `brand/${brandId}/social`;
  return useWrite({
    isLetter: true,
    once: (reply: Reply) => [brandId, reply],
    write({ mode, subjectId, text }, attempt) {
      const [kind, action] = ADDRESSES[mode];
      return apiClient.post(`${social}/${kind}/${subjectId}/${action}`, { text: text.trim() }, attempt);
    },
    refreshes: { path: ["comments", "activity", "work-items"].map((list) => `${social}/${list}`) },
    success: (_, { mode }) => t(mode === "privateReply" ? "privateSent" : "sent"),
    failure: t("failed"),
  });
}
