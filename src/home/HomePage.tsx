import { useQuery } from "@tanstack/react-query";
import { normalizeEventResource, type EventResource } from "@/events/event";
import { apiClient } from "@/kernel/api/api-client";
import { LoadState } from "@/kit/LoadState";

export function HomePage() {
  const events = useQuery({
    queryKey: ["home", "events"],
    queryFn: async () =>
      (await apiClient.get<{ data: EventResource[] }>("events/")).data.data.map(normalizeEventResource),
  });
  return (
    <div>
      <LoadState of={events}>
        {(rows) => (
          <ul>
            {rows.map((event) => (
              <li key={event.id}>{event.displayName}</li>
            ))}
          </ul>
        )}
      </LoadState>
    </div>
  );
}
