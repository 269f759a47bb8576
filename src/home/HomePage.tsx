/*
 * Lists the names of the store's events through LoadState, which also gets the failure flag, the
 * fetching flag and a way to fetch again.
 */
import { FETCH_EVENTS_INCREMENTAL } from "@/kernel/events/event-actions";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { LoadState } from "@/kit/LoadState";

export function HomePage() {
  const dispatch = useAppDispatch();
  // While initial is set, the events are passed on as undefined, so an unfetched list isn't taken
  // for an empty one.
  const { events, initial, failed } = useAppSelector((state) => state.events);
  const isFetching = useAppSelector((state) => state.loading.has("FETCH_EVENTS_INCREMENTAL"));
  const refetch = () => dispatch(FETCH_EVENTS_INCREMENTAL());
  return (
    <LoadState of={{ data: initial ? undefined : events, isError: failed, error: null, isFetching, refetch }}>
      {(rows) => (
        <ul>
          {rows.map((event) => (
            <li key={event.id}>{event.displayName}</li>
          ))}
        </ul>
      )}
    </LoadState>
  );
}
