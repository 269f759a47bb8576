import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { ADD_EVENT } from "@/kernel/events/event-actions";
import { isEventPublished, type Event } from "@/kernel/events/event";
import { EventService } from "@/kernel/events/event-service";
import { changesOf } from "@/kernel/form/form-values";
import { replacingSvg } from "../../form/artwork";
import { currencyCodeOf, toWizardValues, type EventWizardValues } from "../wizard-values";
import { toEventPayload, type SaveInput } from "./event-payload";

const attributesOf = (values: EventWizardValues) =>
  toEventPayload({ values, currencyCode: currencyCodeOf(values), slugSeed: "", isDraft: true }).attributes ?? {};

/**
 * Creates and updates the wizard's event, and lets every list and page know of it. An update leaves out what stands as
 * it was saved, so that a colleague's change to it since then stays. `opened` is a continued draft, as it was saved.
 */
export function useEventSave(opened: EventWizardValues & { eventId: string }) {
  const { t } = useTranslation();
  // A template's suggestions aren't saved yet.
  const saved = useRef(new Map(opened.createdFrom ? [] : [[opened.eventId, attributesOf(opened)]]));

  async function updateFromForm({ eventId, ...input }: SaveInput & { eventId: string }): Promise<Event> {
    // A duplicated tab may hold another event by now, typed over one that the first tab has put on sale.
    if (isEventPublished(await EventService.getEvent(eventId))) throw new ShownFailure(t("form.conflict"));
    const { attributes = {}, ...resource } = toEventPayload(input);
    const changes = replacingSvg(changesOf(saved.current.get(eventId) ?? {}, attributes));
    const event = await EventService.updateEvent(eventId, { ...resource, attributes: changes });
    saved.current.set(eventId, attributes);
    return ADD_EVENT({ ...event, id: event.id || eventId });
  }

  /** `onMade` is told of the event at once: what follows may fail, and the next try must find it. */
  async function createFromForm(input: SaveInput, onMade: (event: Event) => void): Promise<Event> {
    const resource = toEventPayload(input);
    const event = await EventService.createEvent(resource, requestKeyHeader(input.slugSeed));
    if (!event.id) throw new Error("The answer names no event.");
    onMade(event);
    ADD_EVENT(event);
    const { createdFrom, ...attributes } = resource.attributes ?? {};
    const stored = attributesOf(toWizardValues(event));
    saved.current.set(event.id, { ...stored, createdFrom });
    // After a lost answer, the repeated request answers with what the first one saved. What was typed since goes after it.
    const isBehind = Object.values(changesOf(stored, attributes)).some((value) => value !== undefined);
    return isBehind ? updateFromForm({ ...input, eventId: event.id }) : event;
  }

  return { createFromForm, updateFromForm };
}

export type EventSave = ReturnType<typeof useEventSave>;
