import { useExperiencesList } from "../experiences";
import { EventsPage } from "./EventsPage";

/** The events that the platform lists as activities; only its staff may see them. */
export function ExperiencesPage() {
  const {
    experiences: events,
    isLoading,
    isFetching,
    fullReady,
    error,
    refetch,
  } = useExperiencesList({ enabled: true });

  const isError = !!error;
  const data = isLoading || (isError && !events.length) ? undefined : events;
  return (
    <EventsPage
      mode="experiences"
      list={{ data, isError, error, isFetching, refetch, isArriving: !fullReady && !isError }}
    />
  );
}
