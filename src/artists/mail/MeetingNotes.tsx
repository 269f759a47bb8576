/*
 * Shows the write-up of a call in up to two cards: headline, summary and topics in one, the action
 * items in the other. Each card is left out when it has nothing to show, so a call that isn't
 * written up yet draws nothing here. `useFollowUps` tells of each item whether it is a task or
 * busy, and makes the task; the rows and the count of open items both ask its `isTask`, so they
 * agree.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { RecordList } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import type { EmMeeting } from "@/workspace/conversations";
import { FollowUpRow } from "./FollowUpRow";
import { useFollowUps } from "./useFollowUps";

/**
 * A priority that isn't listed gives undefined, so its badge is drawn without a variant of its
 * own.
 */
const PRIORITIES: Record<string, BadgeVariant> = {
  urgent: "danger",
  high: "pending",
  medium: "silver",
  low: "tertiary",
};

interface MeetingNotesProps {
  meeting: EmMeeting;
  /**
   * Without it the rows get no `onAccept` and so no button; items that are tasks already still say
   * so.
   */
  mayMakeTasks: boolean;
}

/** What Orin has written up of a call. */
export function MeetingNotes({ meeting, mayMakeTasks }: MeetingNotesProps) {
  const { t } = useTranslation("eventManagement");
  const format = useFormat();
  const { isTask, isBusy, makeTask } = useFollowUps("meeting", meeting);
  // Topics are drawn inside the first card, so they appear only where there is a headline or a
  // summary.
  const { headline, summary, topics, actionItems, subject } = meeting;
  // Four items of which one is a task leave 3 open. At 0 the card has no badge.
  const open = actionItems.filter((item) => !isTask(item)).length;
  return (
    <>
      {(headline || summary) && (
        <Card icon="check" title={t("meetings.read")} contentClassName="tw:flex tw:flex-col tw:gap-3">
          {headline && <p className="tw:font-medium">{headline}</p>}
          {summary && <p>{summary}</p>}
          {topics.length > 0 && (
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              {topics.map(({ id, title }) => (
                <Badge key={id} text={title} />
              ))}
            </div>
          )}
        </Card>
      )}
      {actionItems.length > 0 && (
        <Card
          icon="check-rounded"
          title={t("meetings.actionItems")}
          addition={open > 0 && <Badge size="small" variant="pending" text={t("meetings.open", { count: open })} />}
        >
          <RecordList>
            {actionItems.map((item) => {
              // Renamed to the words of a task: the item's description becomes the title, its
              // context the description. The same names go to the row and to `makeTask`, so the
              // task says what the row said.
              const { id, priority, description: title, context: description, owner, deadline: dueDate } = item;
              // A priority without a text is shown as it came.
              const label = t(`tasks.priorities.${priority}`, { defaultValue: priority });
              return (
                <FollowUpRow
                  key={id}
                  badge={<Badge size="small" variant={PRIORITIES[priority]} text={label} />}
                  title={title}
                  description={description}
                  facts={[
                    owner && t("followUps.owner", { name: owner }),
                    dueDate && t("followUps.due", { date: format.venueDay(dueDate, { fallback: dueDate }) }),
                  ]}
                  isTask={isTask(item)}
                  isBusy={isBusy(item)}
                  onAccept={
                    mayMakeTasks ? () => makeTask(item, { title, description, dueDate, priority, subject }) : undefined
                  }
                />
              );
            })}
          </RecordList>
        </Card>
      )}
    </>
  );
}
