import { useRef } from "react";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { ADD_EVENT } from "@/kernel/events/event-actions";
import type { Event } from "@/kernel/events/event";
import { EventService } from "@/kernel/events/event-service";
import { changesOf } from "@/kernel/form/form-values";
import { currencyCodeOf, toWizardValues, type EventWizardValues } from "../wizard-values";
import { toEventPayload, type SaveInput } from "./event-payload";

const attributesOf = (values: EventWizardValues) =>
  toEventPayload({ values, currencyCode: currencyCodeOf(values), slugSeed: "", isDraft: true }).attributes ?? {};

/**
 * Creates and updates the wizard's event, and lets every list and page know of it. An update leaves out what stands as
 * it was saved, so that a colleague's change to it since then stays. `opened` is a continued draft, as it was saved.
 */
export function useEventSave(opened: EventWizardValues & { eventId: string }) {
  // A template's suggestions aren't saved yet.
  const saved = useRef(new Map(opened.createdFrom ? [] : [[opened.eventId, attributesOf(opened)]]));

  return {
    async createFromForm(input: SaveInput): Promise<Event> {
      const event = await EventService.createEvent(toEventPayload(input), requestKeyHeader(input.slugSeed));
      if (!event.id) throw new Error("The answer names no event.");
      // A repeated request answers with what the first one saved, which may not be what the form holds by now.
      saved.current.set(event.id, attributesOf(toWizardValues(event)));
      return ADD_EVENT(event);
    },
    async updateFromForm({ eventId, ...input }: SaveInput & { eventId: string }): Promise<Event> {
      const { attributes = {}, ...resource } = toEventPayload(input);
      const changes = changesOf(saved.current.get(eventId) ?? {}, attributes);
      const event = await EventService.updateEvent(eventId, { ...resource, attributes: changes });
      saved.current.set(eventId, attributes);
      return ADD_EVENT({ ...event, id: event.id || eventId });
    },
  };
}

export type EventSave = ReturnType<typeof useEventSave>;
