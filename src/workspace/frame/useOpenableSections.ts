import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { inSectionOrder, type SectionKey } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { openableSections } from "../workspace-section";

/** The sections that have a page which this user may open, in the order of the section list. */
export function useOpenableSections(): SectionKey[] {
  const { viewer } = useFrameNavigation();
  const { features } = useWorkspace().profile;
  // Applications are those of films.
  const isOffered = (key: SectionKey) => key !== "cfp" || features.filmLists;
  return inSectionOrder(
    new Set([...openableSections].flatMap(([key, right]) => (isOffered(key) && may(viewer, right) ? key : []))),
  );
}
