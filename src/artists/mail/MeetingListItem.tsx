/*
 * Draws one call as a button in a list, with its status, time, title, subject and the number of
 * action items still open. Selection lies with the caller: a click only calls `onSelect`, and the
 * look follows from `isSelected`. The wording of a status is exported, so that the opened call
 * names it just as the list does.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { EmMeeting } from "@/workspace/conversations";
import { SubjectChip } from "@/workspace/SubjectChip";

/** The text of a state, below `meetings.status` and `meetings.statusDetail`. */
export const statusWord = (status: string): string => (status === "analyzed" ? "ready" : status);

/**
 * "analyzed" reaches the badge as "ready"; every other status goes through unchanged and needs a
 * text under its own name.
 */
export const MeetingStatus = ({ status }: { status: string }) => (
  <StatusBadge size="small" status={statusWord(status)} texts="eventManagement:meetings.status" />
);

interface MeetingListItemProps {
  meeting: EmMeeting;
  /** What the call is about; nothing for the event as a whole. */
  subjectName?: string;
  /**
   * Sets `aria-pressed`, from which the class for the background follows as well. Without that
   * attribute the selected row would look like the rest.
   */
  isSelected: boolean;
  onSelect: () => void;
}

export function MeetingListItem({ meeting, subjectName, isSelected, onSelect }: MeetingListItemProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "meetings" });
  const format = useFormat();
  const { title, headline, platform, startedAt, subject, participants, durationMinutes, actionItems } = meeting;
  // An item counts as open until it has an `acceptedTaskId`: of three items with one accepted, the
  // badge says 2. At 0 there is no badge.
  const open = actionItems.filter(({ acceptedTaskId }) => !acceptedTaskId).length;
  // A length of null or 0 stays falsy and is filtered out further down, so the attendees then
  // stand alone without a trailing separator.
  const length = durationMinutes && t("minutes", { minutes: durationMinutes });
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      onClick={onSelect}
      className="tw:flex tw:w-full tw:flex-col tw:gap-1.5 tw:p-3 tw:text-left tw:-outline-offset-2 tw:hover:bg-hover tw:aria-pressed:bg-accent-soft"
    >
      <span className="tw:flex tw:w-full tw:flex-wrap tw:items-center tw:gap-2 tw:text-xs tw:text-ink-soft">
        <MeetingStatus status={meeting.status} />
        {t(`platform.${platform}`, { defaultValue: platform })}
        <time dateTime={startedAt} className="tw:ml-auto">
          {format.moment(startedAt, { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit" })}
        </time>
      </span>
      <span className="tw:line-clamp-2 tw:font-medium">{title}</span>
      {headline && <span className="tw:line-clamp-2 tw:text-sm tw:text-ink-soft">{headline}</span>}
      <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-xs tw:text-ink-soft">
        <SubjectChip subject={subject} name={subjectName} />
        {[t("attendees", { count: participants.length }), length].filter(Boolean).join(" · ")}
        {open > 0 && <Badge size="small" variant="pending" text={t("actions", { count: open })} />}
      </span>
    </button>
  );
}
