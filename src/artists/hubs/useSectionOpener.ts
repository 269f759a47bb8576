import { useNavigate } from "react-router";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { sectionAddress, type SectionKey } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { openableSections } from "@/workspace/workspace-section";

/** For a card's `onOpen`: the way to a section that has more; nothing for one that the user may not open. */
export function useSectionOpener() {
  const { viewer } = useFrameNavigation();
  const { eventId } = useWorkspace();
  const navigate = useNavigate();
  return (section: SectionKey, query?: Record<string, string>) => {
    const right = openableSections.get(section);
    return right && may(viewer, right) ? () => void navigate(sectionAddress(eventId, section, query)) : undefined;
  };
}
