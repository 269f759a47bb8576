import { useQuery } from "@tanstack/react-query";
import { useLocation } from "react-router";
import { overviewQuery } from "./overview";
import { tabFromSlug } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { useOpenableSections } from "./useOpenableSections";
import { computeVisibleSections, forEventType } from "./visible-sections";

/** The section list as the team and the user have arranged it, and the section that is open. */
export function useSectionList() {
  const { eventId, profile, permissions } = useWorkspace();
  const { data, isLoading, failureCount } = useQuery({
    ...overviewQuery(eventId),
    enabled: !!permissions.role,
  });
  const opened = tabFromSlug(useLocation().pathname.split("/")[4]) ?? null;
  const overview = data ? forEventType(data, profile) : null;
  return {
    ...computeVisibleSections(useOpenableSections(), overview, opened),
    opened,
    overview,
    /** The list would still change under the user's hand. */
    isArranging: isLoading && !failureCount,
  };
}
