import { useQuery } from "@tanstack/react-query";
import { useFormat } from "@/kernel/format/useFormat";
import { activityFeed, type ActivityEntry } from "@/workspace/activity-feed";
import { collectionQuery } from "@/workspace/collection-rows";
import { emailThreads, meetings } from "@/workspace/conversations";
import type { EmModule } from "@/workspace/modules";
import type { SectionKey } from "@/workspace/sections";
import { subjectToKey, type Subject } from "@/workspace/subject";
import { useTaskSuggestions } from "@/workspace/task-suggestions";
import { useNotes } from "@/workspace/useNotes";
import { useWorkspace } from "@/workspace/useWorkspace";
import { openableSections } from "@/workspace/workspace-section";
import { useDocuments } from "../useDocuments";

/** What an entry of the feed is about, and its part of the work, where it has one. */
function aboutOf(entry: ActivityEntry): { subject?: Subject; module?: EmModule | null } {
  switch (entry.kind) {
    case "task":
      return entry.task;
    case "note":
      return entry.note;
    case "document":
    case "analysis":
      return entry.document as { subject?: Subject; module?: EmModule | null };
    case "vendor_thread":
      return {};
    default:
      return entry;
  }
}

export const moduleOfEntry = (entry: ActivityEntry) => aboutOf(entry).module;

/** What has happened around one artist, the newest first. */
export function useArtistActivity(artistId: string): ActivityEntry[] {
  const format = useFormat();
  const { eventId, permissions } = useWorkspace();
  const { tasks } = useTaskSuggestions();
  const notes = useNotes().rows;
  const documents = useDocuments().rows;
  const isOpen = (section: SectionKey, mayView: boolean) => ({ enabled: mayView && openableSections.has(section) });
  const inbox = isOpen("inbox", permissions.canViewInbox);
  const calls = isOpen("meetings", permissions.canViewMeetings);
  const emails = useQuery({ ...collectionQuery(emailThreads, eventId), ...inbox }).data;
  const meetingList = useQuery({ ...collectionQuery(meetings, eventId), ...calls }).data;

  const place = subjectToKey({ type: "artist", artistId: Number(artistId) });
  const feed = activityFeed({ tasks, notes, documents, emailThreads: emails, meetings: meetingList }, format.number);
  return feed.filter((entry) => {
    const { subject } = aboutOf(entry);
    return subject && subjectToKey(subject) === place;
  });
}
