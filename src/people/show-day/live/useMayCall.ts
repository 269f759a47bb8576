import { useQuery } from "@tanstack/react-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useWorkspace } from "@/workspace/useWorkspace";
import { showCallersQuery } from "../show-callers";

/** Whether the user calls the cues of a stage: who runs the event does, and a show caller on their stage. */
export function useMayCall(): (stageId: string | null) => boolean {
  const { id, self } = useOpenEvent();
  const { viewer } = useFrameNavigation();
  const { canManage } = useWorkspace();
  const isCaller = !canManage && !!self?.isShowCaller;
  const callers = useQuery({ ...showCallersQuery(id), enabled: isCaller });
  const own = callers.data?.find(({ customerId }) => customerId === viewer.user?.id);
  return (stageId) => canManage || (isCaller && (!own?.stageId || own.stageId === stageId));
}
