/*
 * Gathers what has happened in an event from several sources and hands it to `activityFeed` in one
 * object, along with the number format. Documents and vendor threads come from the caller, while
 * tasks, suggestions, notes, email threads and meetings are read here. The viewer's permissions
 * decide which notes pass and whether the two queries run.
 */
import { useQuery } from "@tanstack/react-query";
import { useFormat } from "@/kernel/format/useFormat";
import { activityFeed, type ActivityEntry, type AnalysedDocument } from "./activity-feed";
import { collectionQuery } from "./collection-rows";
import { emailThreads, meetings } from "./conversations";
import type { SectionKey } from "./sections";
import { useTaskSuggestions } from "./task-suggestions";
import { isNoteFor } from "./notes/notes";
import { useNotes } from "./notes/useNotes";
import { useWorkspace } from "./useWorkspace";
import type { VendorThread } from "./production/vendor-threads";
import { openableSections } from "./workspace-section";

/** What has happened in the event's workspace, as far as the viewer may know, the newest first. */
export function useActivityFeed(others: {
  documents: readonly AnalysedDocument[];
  vendorThreads?: readonly VendorThread[];
}): ActivityEntry[] {
  const format = useFormat();
  const { eventId, permissions } = useWorkspace();
  const { tasks, taskSuggestions } = useTaskSuggestions();
  const notes = useNotes().rows.filter(isNoteFor(permissions));
  // Both must hold: the viewer's right and a page for the section. `workspaceSection` fills
  // `openableSections`, so a section without a route is not fetched.
  const isOpen = (section: SectionKey, mayView: boolean) => ({ enabled: mayView && openableSections.has(section) });
  const inbox = isOpen("inbox", permissions.canViewInbox);
  const calls = isOpen("meetings", permissions.canViewMeetings);
  const emails = useQuery({ ...collectionQuery(emailThreads, eventId), ...inbox }).data;
  const meetingList = useQuery({ ...collectionQuery(meetings, eventId), ...calls }).data;
  return activityFeed(
    { ...others, tasks: [...tasks, ...taskSuggestions], notes, emailThreads: emails, meetings: meetingList },
    format.number,
  );
}
