/*
 * Draws one entry of a conversation and, separately, the card that offers a prepared answer. The
 * bubble depends only on the message it is handed. The card reaches into the form around it: it
 * writes the form's `text` value, the same one that the reply box edits, so it has to be rendered
 * inside that form.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { useForm } from "@/kit/form/useForm";
import { toIsoText } from "@/kit/values/relative-time";
import type { SupportMessage } from "@/messaging/support-thread";
import { recentTime } from "../comments/recent-time";

interface InboxMessageBubbleProps {
  message: SupportMessage;
  /** What can be done with it. */
  children?: ReactNode;
}

/** A message of the fan's or the brand's, or an internal note. */
export function InboxMessageBubble({ message, children }: InboxMessageBubbleProps) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "conversation" });
  const format = useFormat();
  // The time is left out when `createdAt` is missing or `toIsoText` gives nothing for it, so no
  // empty `time` element appears.
  const { role, authorLabel, content, createdAt } = message;
  // Any role but "visitor" counts as the brand's side: aligned to the end and headed by its
  // author's label, if it has one.
  const isFan = role === "visitor";
  const isNote = message.visibility === "private";
  // Used only when the message isn't the fan's. The dashed border sets an internal note apart from
  // an answer that the fan can read.
  const own = isNote ? "tw:border-dashed tw:border-line-strong tw:bg-surface" : "tw:bg-accent-soft";
  return (
    <div className={cn("tw:flex tw:flex-col tw:gap-1", isFan ? "tw:items-start" : "tw:items-end")}>
      <p
        className={cn(
          "tw:max-w-[85%] tw:rounded-card tw:border tw:border-transparent tw:px-3 tw:py-2 tw:wrap-anywhere tw:whitespace-pre-wrap",
          isFan ? "tw:bg-sunken" : own,
        )}
      >
        {content}
      </p>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:text-xs tw:text-ink-soft">
        {!isFan && authorLabel && <span className="tw:font-medium">{authorLabel}</span>}
        {isNote && <Badge size="small" text={t("internalNote")} />}
        {createdAt && toIsoText(createdAt) && (
          <time dateTime={toIsoText(createdAt)} title={format.moment(createdAt)}>
            {recentTime(createdAt, format)}
          </time>
        )}
        {children}
      </div>
    </div>
  );
}

interface SuggestedReplyCardProps {
  text: string;
  disabled: boolean;
}

/** An answer that somebody has prepared for the brand to send. It goes into the `text` of the reply. */
export function SuggestedReplyCard({ text, disabled }: SuggestedReplyCardProps) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "conversation" });
  // Read only to decide whether `undo` is shown: once the box is empty, the undo control goes
  // away.
  const { values } = useForm<{ text: string }>();
  // `put` replaces what is in the box, and `undo` swaps back and forth between the typed text and
  // the suggestion.
  const { put, undo } = useReadyText<{ text: string }>();
  return (
    <div className="tw:flex tw:max-w-[85%] tw:flex-col tw:items-start tw:gap-2 tw:self-end tw:rounded-card tw:border tw:border-accent-line tw:p-3">
      <Badge size="small" variant="orin" iconName="sparkle" text={t("suggestedReply")} />
      <p className="tw:wrap-anywhere tw:whitespace-pre-wrap">{text}</p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button variant="tertiary" size="sm" disabled={disabled} onClick={() => put({ text })}>
          {t("useThisReply")}
        </Button>
        {values.text && undo}
      </div>
    </div>
  );
}
