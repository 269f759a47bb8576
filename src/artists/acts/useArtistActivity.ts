import type { ActivityEntry } from "@/workspace/activity-feed";
import type { EmModule } from "@/workspace/modules";
import { bookingIdOf, type Subject } from "@/workspace/subject";
import { useActivityFeed } from "@/workspace/useActivityFeed";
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
  return useActivityFeed({ documents: useDocuments().rows }).filter((entry) => {
    const { subject } = aboutOf(entry);
    return subject && bookingIdOf(subject) === artistId;
  });
}
