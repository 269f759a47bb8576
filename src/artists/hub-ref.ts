import { TAB_SLUGS } from "@/workspace/sections";

/** The page that brings together what is known of one act, stage or day. */
export type HubRef =
  | { kind: "performer"; id: string }
  | { kind: "stage"; id: string }
  /** "2027-06-12" */
  | { kind: "day"; date: string };

export function hubPath(eventId: string, hub: HubRef): string {
  const workspace = `/event/${eventId}/management`;
  if (hub.kind === "performer") return `${workspace}/${TAB_SLUGS.artists}/${hub.id}/hub`;
  return hub.kind === "stage"
    ? `${workspace}/${TAB_SLUGS.stages}/${hub.id}`
    : `${workspace}/${TAB_SLUGS.schedule}/${hub.date}`;
}
