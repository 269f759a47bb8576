import { useQuery } from "@tanstack/react-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useWorkspace } from "@/workspace/useWorkspace";
import { showCallersQuery } from "../show-callers";

/** Whether the user calls the cues of a stage: who runs the event does, and a show caller on their stage. */
export function useMayCall(): (stageId: string | null) => boolean {
  const { id, self } = useOpenEvent();
  const { user } = useFrameNavigation().viewer;
  const { canManage } = useWorkspace();
  // Where the event doesn't say so, whoever is in the list is one.
  const isCaller = self?.isShowCaller;
  const callers = useQuery({ ...showCallersQuery(id), enabled: !canManage && isCaller !== false });
  const ownName = `${user.firstName} ${user.lastName}`.trim();
  const own = callers.data?.find(({ customerId, name }) => (customerId ? customerId === user.id : name === ownName));
  return (stageId) => canManage || (isCaller !== false && (own ? !own.stageId || own.stageId === stageId : !!isCaller));
}
