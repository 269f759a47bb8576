import { useMemo } from "react";
import { normalizeEventResource } from "@/kernel/events/event";
import { useExperiencesList } from "../experiences";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { useStaffView } from "@/kernel/session/staff-view";
import { useAppSelector } from "@/kernel/store/store";
import { EventsPage } from "./EventsPage";

/** The events that the platform lists as activities; only its staff may see them. */
export function ExperiencesPage() {
  const { effectiveStaff } = useStaffView(useAppSelector((state) => state.auth.realUser));
  const { experiences, isLoading, isFetching, fullReady, error, refetch } = useExperiencesList({
    enabled: effectiveStaff,
  });
  const events = useMemo(() => experiences.map(normalizeEventResource), [experiences]);
  if (!effectiveStaff) return <PermissionDeniedPage />;

  const isError = !!error;
  const data = isLoading || (isError && !events.length) ? undefined : events;
  return (
    <EventsPage
      mode="experiences"
      list={{ data, isError, error, isFetching, refetch, isArriving: !fullReady && !isError }}
    />
  );
}
