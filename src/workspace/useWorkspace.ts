import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { workspaceRoleOf } from "@/kernel/roles/workspace-role";
import { overviewQuery } from "./overview";
import { rolePermissions } from "./role-permissions";
import { isWorkspaceLive } from "./workspace-mode";

/** The open event's workspace, and what the user may do in it. */
export function useWorkspace() {
  const { t } = useTranslation("eventOps", { keyPrefix: "participants" });
  const event = useOpenEvent();
  const { viewer } = useFrameNavigation();
  const permissions = rolePermissions(workspaceRoleOf(viewer));
  // Show callers, who have no role here, aren't told.
  const { data: overview } = useQuery({ ...overviewQuery(event.id), enabled: !!permissions.role });
  const verticals = overview?.event.verticals ?? [];
  const participant = participantOf(verticals);
  // Those who run the event: its owners, admins and producers.
  const canManage = permissions.canManageSchedule;
  return {
    eventId: event.id,
    eventName: event.displayName,
    brandId: event.owner.id,
    /** What kinds of event it is, such as "music" or "film_festival". */
    verticals,
    /** The event's word for who appears there. */
    participant: { singular: t(participant, { count: 1 }), plural: t(participant, { count: 2 }) },
    permissions,
    canManage,
    canExport: canManage && isWorkspaceLive,
    /** False in the demonstration, which sends nothing. */
    isLive: isWorkspaceLive,
  };
}

const PARTICIPANTS: Record<string, string> = {
  conference: "speaker",
  convention: "guest",
  film_festival: "filmmaker",
  sports: "athlete",
};

const participantOf = ([main = ""]: string[]) => PARTICIPANTS[main] ?? "artist";
