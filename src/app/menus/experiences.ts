/*
 * Recognises an experience by the staff-only list or by `type=experience` in the address, and
 * writes that parameter when only the list says so.
 */
import { useEffect } from "react";
import { useLocation, useNavigate } from "react-router";
import { useExperiencesList } from "@/events/experiences";
import { useStaffView } from "@/kernel/session/staff-view";
import { useAppSelector } from "@/kernel/store/store";

/** Whether staff are looking at an experience; its address then says so, for the pages to read. */
export function useIsExperience(eventId: string | undefined): boolean {
  const { effectiveStaff } = useStaffView(useAppSelector((state) => state.auth.realUser));
  const { experiences } = useExperiencesList({ enabled: effectiveStaff });
  const { pathname, search, hash, state } = useLocation();
  const navigate = useNavigate();
  const isListed = effectiveStaff && experiences.some(({ id }) => String(id) === eventId);
  const isExperienceParam = effectiveStaff && new URLSearchParams(search).get("type") === "experience";

  useEffect(() => {
    // The parameter that the navigation adds ends the effect on its next run, which prevents a
    // loop.
    if (!isListed || isExperienceParam) return;
    const query = new URLSearchParams(search);
    query.set("type", "experience");
    // Replacing the history entry keeps Back from returning to the bare address, which would
    // redirect again.
    void navigate({ pathname, search: `?${query}`, hash }, { replace: true, state });
  }, [isListed, isExperienceParam, pathname, search, hash, state, navigate]);

  return isListed || isExperienceParam;
}
