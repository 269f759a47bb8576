/*
 * Lets a user set what an event is compared with: the suggested edition, one picked by hand, or
 * none. The draft is cut from the loaded comparison, edited in the form and put to the comparison
 * path; saving refreshes the comparison and the sales forecast.
 */
import { useTranslation } from "react-i18next";
import { RadioField } from "@/kit/form/fields";
import { apiClient } from "@/kernel/api/api-client";
import { parse, toSnakeCase } from "@/kernel/api/record";
import { isEventPast } from "@/kernel/events/event-time";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { comparisonPath, EventComparison } from "./last-edition";

interface LastEditionDialogProps {
  eventId: string;
  brandId?: string;
  comparison: EventComparison;
  onClose: () => void;
}

/**
 * The version travels with the draft, so a save tells which state it was based on. Both the first
 * values and a parsed copy pass through here, which gives them the same shape.
 */
const draftOf = ({ setting: { mode, lastEventId, version } }: EventComparison) => ({ mode, lastEventId, version });

export function LastEditionDialog({ eventId, brandId, comparison, onClose }: LastEditionDialogProps) {
  const { t } = useTranslation("eventComparison", { keyPrefix: "dialog" });
  const save = useWrite({
    write: (draft: ReturnType<typeof draftOf>, attempt) =>
      apiClient.put(comparisonPath(eventId), toSnakeCase(draft), attempt),
    refreshes: { path: [comparisonPath(eventId), `events/${eventId}/sales-forecast`] },
    success: t("saved"),
  });
  // Offered under the chosen option only. An event can't be its own last edition, and one that
  // isn't over has no final sales yet, so the filter leaves both out.
  const picker = (
    <EventField
      name="lastEventId"
      label={t("event")}
      required
      brandId={brandId}
      filter={({ value, event }) => value !== eventId && isEventPast(event)}
    />
  );
  return (
    <FormDialog
      title={t("title")}
      draftPlace={`last-edition/${eventId}`}
      initialValues={draftOf(comparison)}
      valuesOf={(copy) => draftOf(parse(EventComparison, copy))}
      onSubmit={save}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("intro")}</p>
      <RadioField
        name="mode"
        label={t("mode")}
        options={[
          { value: "suggested", label: t("suggested") },
          { value: "chosen", label: t("chosen"), component: picker },
          { value: "off", label: t("off") },
        ]}
      />
    </FormDialog>
  );
}
