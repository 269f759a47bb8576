/*
 * Shows how a document arrived as a small chip, and nothing when it was uploaded by hand or no
 * source is recorded. The source kind picks the icon, label and hint. An email attachment with a
 * thread id takes one step more, in which the thread's subject is looked up for the wording. All
 * branches end in the same pill with a tooltip, and compact and className are handed down to it.
 */
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { emailThreads } from "@/workspace/conversations";
import { useCollection } from "@/workspace/useCollection";
import type { ManagedDocument } from "../documents";

interface ChipProps {
  /** Only its icon. */
  compact?: boolean;
  className?: string;
}

interface DocumentSourceChipProps extends ChipProps {
  document: Pick<ManagedDocument, "sourceKind" | "sourceEmailThreadId">;
}

/** How a document came here, unless somebody has uploaded it. */
export function DocumentSourceChip({ document, ...rest }: DocumentSourceChipProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents.sources" });
  const { sourceKind, sourceEmailThreadId } = document;
  if (!sourceKind || sourceKind === "manual") return null;
  if (sourceKind === "email_attachment")
    return sourceEmailThreadId ? (
      <ThreadChip threadId={sourceEmailThreadId} {...rest} />
    ) : (
      <Chip icon="send" label={t("inbox")} hint={t("inboxHint")} {...rest} />
    );
  // Any kind that no branch above has caught and that is not mailbox_sync gets the API chip, so a
  // new kind needs a branch before this line.
  return sourceKind === "mailbox_sync" ? (
    <Chip icon="refresh" label={t("mailbox")} hint={t("mailboxHint")} {...rest} />
  ) : (
    <Chip icon="export" label={t("api")} hint={t("apiHint")} {...rest} />
  );
}

/**
 * As a component of its own it can call useCollection, which could not follow the early return
 * above, and the threads are read only for chips that need them.
 */
function ThreadChip({ threadId, ...rest }: ChipProps & { threadId: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents.sources" });
  // A thread that is not among the rows, or whose subject is empty, gives the same words as an
  // attachment without a thread.
  const subject = useCollection(emailThreads).rows.find(({ id }) => id === threadId)?.subjectLine;
  return (
    <Chip
      {...rest}
      icon="send"
      label={subject ? t("thread", { subject }) : t("inbox")}
      hint={subject ? t("threadHint", { subject }) : t("inboxHint")}
    />
  );
}

/**
 * In compact form the label is hidden from sight only, so screen readers still find it beside the
 * icon.
 */
function Chip({ icon, label, hint, compact, className }: ChipProps & { icon: IconName; label: string; hint: string }) {
  return (
    <OverlayTrigger tooltip={hint} placement="top">
      <span
        className={cn(
          "tw:inline-flex tw:max-w-[260px] tw:items-center tw:gap-1 tw:rounded-full tw:bg-accent-soft tw:py-0.5 tw:align-middle tw:text-xs tw:font-medium tw:text-accent-strong",
          compact ? "tw:px-1" : "tw:px-2",
          className,
        )}
      >
        <Icon name={icon} size={compact ? 9 : 11} />
        <span className={compact ? "tw:sr-only" : "tw:truncate"}>{label}</span>
      </span>
    </OverlayTrigger>
  );
}
