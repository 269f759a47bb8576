import { use } from "react";
import { useParams } from "react-router";
import { readText } from "@/kernel/api/loose-values";
import type { Event } from "@/kernel/events/event";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";

/** The brand that an event's embeds belong to. */
function eventEmbedOwnerId(event: Event): string | null {
  const { manufacturer_id: other } = event as { manufacturer_id?: unknown };
  return event.owner.id || (typeof other === "number" ? String(other) : readText(other)) || null;
}

/** Whose embeds a page shows: those of the open brand, or of the open event's. */
export function useEmbedPlace() {
  const { id = "" } = useParams();
  const event = use(OpenEventContext) ?? undefined;
  return {
    brandId: event ? (eventEmbedOwnerId(event) ?? "") : id,
    event,
    base: `/${event ? "event" : "brand"}/${id}/embeds`,
  };
}
