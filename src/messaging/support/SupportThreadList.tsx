/*
 * Renders support threads as a column of buttons, each with the contact's name, the time of the
 * last activity, a one-line preview and a row of badges. The parent owns the selection: it passes
 * in the selected id and is told of clicks through `onSelect`. The badges depend on the thread
 * alone and can be used apart from the list.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { contactNameOf, type SupportThread } from "../support-thread";

/**
 * Looked up by the thread's status, so a new status needs an entry here as well as a `status.`
 * translation.
 */
const STATUS_COLORS = {
  open: statusColors.active,
  reopened: statusColors.attention,
  pending: statusColors.waiting,
  resolved: statusColors.healthy,
};

/**
 * Only what stands out gets a badge besides the channel. Normal priority shows none, "high" takes
 * the milder variant and other priorities the danger one. The support assignee is left out on the
 * `brand_support` channel.
 */
export function SupportThreadBadges({ thread: { status, channel, priority, assignedTo } }: { thread: SupportThread }) {
  const { t } = useTranslation("supportInbox");
  const look = { as: "span", size: "small" } as const;
  return (
    <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5 tw:text-xs tw:text-ink-soft">
      <StatusDot size="sm" color={STATUS_COLORS[status]} />
      {t(`status.${status}`)}
      <Badge {...look} variant="silver" text={t(`channels.${channel}`)} />
      {priority !== "normal" && (
        <Badge {...look} variant={priority === "high" ? "pending" : "danger"} text={t(`priority.${priority}`)} />
      )}
      {assignedTo === "ksr_support" && channel !== "brand_support" && (
        <Badge {...look} variant="orin" text={t("assignees.ksrSupport")} />
      )}
    </span>
  );
}

interface Props {
  threads: SupportThread[];
  selectedThreadId?: string;
  onSelect: (thread: SupportThread) => void;
}

export function SupportThreadList({ threads, selectedThreadId, onSelect }: Props) {
  const { t } = useTranslation("supportInbox");
  const format = useFormat();
  return (
    <ul className="tw:divide-y tw:divide-line tw:overflow-y-auto tw:xl:max-h-[max(24rem,100dvh-28rem)]">
      {threads.map((thread) => {
        // Also feeds the avatar, which is hidden from screen readers so that the name isn't read
        // twice.
        const name = contactNameOf(thread) || t("unknownContact");
        // The first text that isn't empty wins: with summary "" and reason "Refund" the row shows
        // "Refund". If all three are empty the line is left out.
        const preview = thread.summary || thread.reason || thread.subject;
        return (
          <li key={thread.id}>
            <button
              type="button"
              aria-pressed={thread.id === selectedThreadId}
              onClick={() => onSelect(thread)}
              className="tw:flex tw:w-full tw:items-start tw:gap-3 tw:p-3 tw:text-left tw:-outline-offset-2 tw:hover:bg-hover tw:aria-pressed:bg-accent-soft"
            >
              <InlineAvatar ariaHidden name={name} size={32} />
              <span className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1">
                <span className="tw:flex tw:items-baseline tw:justify-between tw:gap-2">
                  <span className="tw:truncate tw:font-medium">{name}</span>
                  <span className="tw:shrink-0 tw:text-xs tw:text-ink-soft">
                    {format.relative(thread.lastActivityAt)}
                  </span>
                </span>
                {preview && <span className="tw:truncate tw:text-sm tw:text-ink-soft">{preview}</span>}
                <SupportThreadBadges thread={thread} />
              </span>
            </button>
          </li>
        );
      })}
    </ul>
  );
}
