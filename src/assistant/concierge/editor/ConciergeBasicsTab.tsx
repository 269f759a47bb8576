/*
 * Edits what a widget is for, its name and whether it is on. The scope and event can be chosen
 * only until the first save; after that the same facts are shown as badges. Everything is read
 * from the form's current values, so picking "event" brings up the event field at once, before
 * anything is saved.
 */
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Badge } from "@/kit/badges/Badge";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import type { ConciergeWidgetFormValues } from "./widget-form";

/**
 * Draws a badge in a field's frame and has no field name, so it can't change the form.
 */
function Fixed({ label, value, hint }: { label: string; value: string; hint: string }) {
  return (
    <FormControl label={label} hint={hint}>
      <Badge variant="silver" wrapText text={value} className="tw:self-start" />
    </FormControl>
  );
}

function FixedEvent({ eventId }: { eventId: string }) {
  const { t } = useTranslation("concierge");
  // Until the event has loaded, or if it can't be, its number stands in for the name. An empty id
  // still runs the hook, as hooks must run on each render, but shows a dash.
  const name = useEvent(eventId).data?.displayName ?? t("eventNumber", { id: eventId });
  return <Fixed label={t("eventLabel")} value={eventId ? name : "—"} hint={t("eventFixed")} />;
}

export function ConciergeBasicsTab({ isSaved }: { isSaved: boolean }) {
  const { t } = useTranslation("concierge");
  // `manufacturerId` is the brand whose events the picker searches.
  const { scope, manufacturerId, eventId, enabled } = useForm<ConciergeWidgetFormValues>().values;
  // The platform stays in this list so that its label can be found for the badge, although the
  // select below leaves it out.
  const scopes = [
    { value: "brand", label: t("scope.optionBrand"), hint: t("scope.optionBrandDescription") },
    { value: "event", label: t("scope.optionEvent"), hint: t("scope.optionEventDescription") },
    { value: "platform", label: t("scope.optionPlatform"), hint: t("scope.optionPlatformDescription") },
  ];
  // Nothing is found for a scope that isn't listed; the badge then shows the raw value.
  const chosen = scopes.find(({ value }) => value === scope);

  // A new platform widget has a fixed scope as well, but its hint gives a different reason from
  // that of a saved one.
  return (
    <Card contentClassName="tw:flex tw:max-w-[720px] tw:flex-col tw:gap-4">
      {isSaved || scope === "platform" ? (
        <Fixed
          label={t("scopeQuestion")}
          value={chosen?.label ?? scope}
          hint={isSaved ? t("scopeFixed") : t("scopePlatformOnly")}
        />
      ) : (
        <SelectField
          name="scope"
          label={t("scopeQuestion")}
          hint={chosen?.hint}
          options={scopes.filter(({ value }) => value !== "platform")}
        />
      )}
      <TextField
        name="name"
        label={t("widgetNameLabel")}
        placeholder={t("widgetNamePlaceholder")}
        hint={t("widgetNameHint")}
        required
      />
      {scope === "event" &&
        (isSaved ? (
          <FixedEvent eventId={eventId} />
        ) : (
          <EventField
            name="eventId"
            brandId={manufacturerId}
            label={t("eventLabel")}
            placeholder={t("searchEvents")}
            hint={t("eventHint")}
            searchDelay={400}
            required
          />
        ))}
      <ToggleField
        name="enabled"
        label={t("enabledLabel")}
        hint={enabled ? t("widgetLive") : t("widgetRefusesTraffic")}
      />
    </Card>
  );
}
