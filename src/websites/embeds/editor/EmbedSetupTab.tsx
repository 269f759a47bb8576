/*
 * Asks for the embed's name and the event it sells. Both fields belong to the surrounding form;
 * the brand from useEmbedPlace goes to the event picker.
 */
import { useTranslation } from "react-i18next";
import { EventField } from "@/kernel/pickers/EventPicker";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { eventEmbedsBuilderWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useEmbedPlace } from "../useEmbedPlace";
import type { EmbedWidgetFormValues } from "./embed-form";

export function EmbedSetupTab() {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "setup" });
  const { brandId } = useEmbedPlace();
  // Read only to choose the hint: one text for an embed tied to an event, another for one without,
  // which covers all events.
  const { eventId } = useForm<EmbedWidgetFormValues>().values;
  return (
    <Card contentClassName="tw:flex tw:max-w-[720px] tw:flex-col tw:gap-4">
      <div data-walkthrough={eventEmbedsBuilderWalkthrough.anchors.name}>
        <TextField
          name="name"
          label={t("nameLabel")}
          placeholder={t("namePlaceholder")}
          hint={t("nameHint")}
          required
        />
      </div>
      <EventField
        name="eventId"
        brandId={brandId}
        label={t("eventLabel")}
        placeholder={t("eventPlaceholder")}
        hint={eventId ? t("eventHintScoped") : t("eventHintAll")}
      />
    </Card>
  );
}
