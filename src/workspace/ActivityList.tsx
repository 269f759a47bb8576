/*
 * Renders activity entries as a timeline, in the order in which they are handed over. Each entry
 * goes through one function that turns its kind into a title, tone, details and author, and the
 * rows are then drawn alike from that result. Tasks are the one kind that can be acted on from
 * here; their button and the dialog rendered below the timeline come from the same hook.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Timeline, TimelineItem, type TimelineTone } from "@/kit/display/Timeline";
import type { ActivityEntry } from "./activity-feed";
import { sectionAddress, type SectionKey } from "./sections";
import { useTaskActions } from "./tasks/useTaskActions";
import { useWorkspace } from "./useWorkspace";
import { openableSections } from "./workspace-section";

/**
 * What a row needs once the entry's kind no longer matters: kinds differ only in how they fill
 * this in.
 */
interface Shown {
  title: ReactNode;
  tone?: TimelineTone;
  details?: ReactNode;
  /** Who did it, where the title doesn't say. */
  by?: string;
}

/** What has happened, as `activityFeed` has it. */
export function ActivityList({ entries }: { entries: readonly ActivityEntry[] }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "activity" });
  const format = useFormat();
  const { eventId } = useWorkspace();
  const { mayEdit, toggleDone, dialog } = useTaskActions();

  // Sections that can't be opened leave the bare text, so a title reads the same with or without
  // its link.
  const linkTo = (section: SectionKey, text: string, query?: Record<string, string>) =>
    openableSections.has(section) ? <Link to={sectionAddress(eventId, section, query)}>{text}</Link> : text;

  // Every case returns and there is no default, so under strict null checks a new kind of entry
  // without a case here is a type error.
  function describe(entry: ActivityEntry): Shown {
    switch (entry.kind) {
      case "task": {
        const { id, title, done, suggestionStatus } = entry.task;
        // Comes before the look at "done", so a suggestion is never shown as added or done. It
        // gets no button, and its link leads to the task list without naming the task.
        if (suggestionStatus === "suggested")
          return {
            title: (
              <>
                {t("taskSuggested")} {linkTo("tasks", title)}
              </>
            ),
            tone: "accent",
          };
        // The link carries the task's id in the query, so the address says which task is meant.
        // Without the right to edit, details is false and React renders nothing there.
        return {
          title: (
            <>
              {t(done ? "taskDone" : "taskAdded")} {linkTo("tasks", title, { task: id })}
            </>
          ),
          tone: done ? "success" : undefined,
          details: mayEdit && (
            <Button size="xs" variant="ghost" data-confirms onClick={() => toggleDone(entry.task)}>
              {t(done ? "reopen" : "markDone")}
            </Button>
          ),
        };
      }
      case "note":
        return {
          title: t("note"),
          by: entry.note.author,
          details: <span className="tw:whitespace-pre-line">{entry.note.body}</span>,
        };
      case "document":
        return { title: t("document", { name: nameOf(entry.document) }) };
      case "analysis":
        return { title: t("analysis", { name: nameOf(entry.document) }), tone: "accent" };
      case "vendor_thread":
        return { title: t(`vendor.${entry.event}`, { name: entry.vendorName }), details: entry.context };
      case "email_classified":
        return { title: t("email", { name: entry.fromName }), details: linkTo("inbox", entry.subjectLine) };
      // The title of the meeting stands in the details, where it can be a link, beside the number
      // of action items.
      case "meeting_analysed":
        return {
          title: t("meeting"),
          tone: "accent",
          details: (
            <>
              {linkTo("meetings", entry.title)} · {t("actionItems", { count: entry.actionItemCount })}
            </>
          ),
        };
    }
  }

  return (
    <>
      <Timeline ariaLabel={t("title")}>
        {entries.map((entry) => {
          // An entry without an author, which is any but a note, passes no avatar line to the row.
          const { title, tone, details, by } = describe(entry);
          return (
            <TimelineItem
              key={entry.id}
              title={title}
              tone={tone}
              timestamp={format.moment(entry.at)}
              meta={
                by && (
                  <span className="tw:flex tw:items-center tw:gap-1.5">
                    <InlineAvatar ariaHidden name={by} size={16} />
                    <span className="tw:truncate">{by}</span>
                  </span>
                )
              }
            >
              {details}
            </TimelineItem>
          );
        })}
      </Timeline>
      {dialog}
    </>
  );
}

/**
 * Takes any object, as not every document type need have a name; one without gives "", and the
 * sentence around it is still rendered. Being a const, it is set only once the module has run,
 * which is early enough as it is called while rendering.
 */
const nameOf = (document: object) => ("name" in document ? String(document.name) : "");
