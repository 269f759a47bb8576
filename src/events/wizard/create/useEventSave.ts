import { useRef } from "react";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { ADD_EVENT } from "@/kernel/events/event-actions";
import type { Event } from "@/kernel/events/event";
import { EventService } from "@/kernel/events/event-service";
import { switchesOf, type Switches } from "../wizard-values";
import { toEventPayload, type SaveInput } from "./event-payload";

/** Creates and updates the wizard's event, and lets every list and page know of it. `opened` is a continued draft. */
export function useEventSave(opened: Switches & { eventId: string }) {
  const savedSwitches = useRef(new Map([[opened.eventId, switchesOf(opened)]]));

  return {
    async createFromForm(input: SaveInput): Promise<Event> {
      const event = await EventService.createEvent(toEventPayload(input), requestKeyHeader(input.slugSeed));
      if (!event.id) throw new Error("The answer names no event.");
      // A repeated request answers with what the first one saved, which may not be what the form holds by now.
      savedSwitches.current.set(event.id, switchesOf(event));
      return ADD_EVENT(event);
    },
    async updateFromForm({ eventId, ...input }: SaveInput & { eventId: string }): Promise<Event> {
      const saved = savedSwitches.current.get(eventId);
      const event = await EventService.updateEvent(eventId, toEventPayload(input, saved));
      savedSwitches.current.set(eventId, switchesOf(input.values));
      return ADD_EVENT({ ...event, id: event.id || eventId });
    },
  };
}

export type EventSave = ReturnType<typeof useEventSave>;
