import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { inSectionOrder, type SectionKey } from "../sections";
import { openableSections } from "../workspace-section";

/** The sections that have a page which this user may open, in the order of the section list. */
export function useOpenableSections(): SectionKey[] {
  const { viewer } = useFrameNavigation();
  return inSectionOrder(new Set([...openableSections].flatMap(([key, right]) => (may(viewer, right) ? key : []))));
}
