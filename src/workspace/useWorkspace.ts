import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { workspaceRoleOf } from "@/kernel/roles/workspace-role";
import { useToday } from "@/kit/status/useNow";
import { profileOf } from "./frame/event-type-profiles";
import { overviewQuery, type OpsweaveOverview } from "./frame/overview";
import { rolePermissions } from "./role-permissions";
import type { SectionKey } from "./sections";
import { isWorkspaceLive } from "./workspace-mode";

// Only these are followed here: the overview's figures change all the time.
const verticalsIn = (overview: OpsweaveOverview | null) => overview && overview.event.verticals;

/** The open event's workspace, and what the user may do in it. */
export function useWorkspace() {
  const { t } = useTranslation("eventOps");
  // What is due today is late tomorrow.
  useToday();
  const event = useOpenEvent();
  const { viewer } = useFrameNavigation();
  const role = workspaceRoleOf(viewer);
  // Show callers, who have no role here, aren't told.
  const { data } = useQuery({ ...overviewQuery(event.id), select: verticalsIn, enabled: !!role });
  const verticals = data ?? [];
  const isMember = !!role && data !== null;
  const permissions = rolePermissions(isMember ? role : undefined);
  const profile = profileOf(verticals);
  const participant = `participants.${profile.primaryParticipant}`;
  // Those who run the event: its owners, admins and producers.
  const canManage = permissions.canManageSchedule;
  return {
    eventId: event.id,
    eventName: event.displayName,
    brandId: event.owner.id,
    /** What kinds of event it is, such as "music" or "film_festival". */
    verticals,
    profile,
    /** The event's word for who appears there. */
    participant: { singular: t(participant, { count: 1 }), plural: t(participant, { count: 2 }) },
    /** What a section is called at this kind of event. */
    sectionName: (key: SectionKey): string => t(profile.tabLabels[key] ?? `sections.${key}`, { count: 2 }),
    /** False for show callers, who see the running show alone. */
    isMember,
    permissions,
    canManage,
    canExport: canManage && isWorkspaceLive,
    /** False in the demonstration, which sends nothing. */
    isLive: isWorkspaceLive,
  };
}
