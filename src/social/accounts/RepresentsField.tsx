/*
 * Lets a form say what an account stands for, by a radio choice whose event, venue and series
 * options bring a picker of their own. The pickers write their ids under separate names beside
 * scopeType, so the form holds the shape of Represented, and toScope turns that into the update
 * that the account service takes. The series option also offers suggestions, a blank form and a
 * form filled in from an event. What these create goes into the same field that the series picker
 * writes to.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { seriesFormValuesFromEvent, type SeriesFormValues } from "@/events/series-form";
import { SeriesField as SeriesPickerField } from "@/events/SeriesField";
import { SeriesFormModal } from "@/events/SeriesFormModal";
import { SeriesSuggestionChips } from "@/events/SeriesSuggestionChips";
import { EventField, EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { RadioField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import type { SocialScopeType } from "./social-accounts";
import type { AccountUpdate } from "./account-service";
import { VenueSearchField } from "./known-choice-fields";

/**
 * Ids are strings here because they are form values; an empty string means that nothing is picked.
 */
export interface Represented {
  scopeType: SocialScopeType;
  eventId: string;
  venueId: string;
  seriesId: string;
}

/**
 * Number("") is 0 and Number of a text that is no number is NaN, and both fall to null, while "12"
 * becomes 12. Ids of scopes that aren't chosen pass through as they are: the account service nulls
 * them when it builds the body.
 */
export const toScope = ({ scopeType, eventId, venueId, seriesId }: Represented): AccountUpdate => ({
  scopeType,
  eventId: Number(eventId) || null,
  venueId: Number(venueId) || null,
  seriesId: Number(seriesId) || null,
});

/** What an account stands for: the brand, or one of its events, venues or series. */
export function RepresentsField({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "settings.represents" });
  const chosen = { brandId, required: t("choose") };
  return (
    <RadioField<SocialScopeType>
      name="scopeType"
      label={t("label")}
      options={[
        { value: "brand", label: t("brand") },
        {
          value: "event",
          label: t("event"),
          component: <EventField {...chosen} name="eventId" ariaLabel={t("event")} />,
        },
        {
          value: "venue",
          label: t("venue"),
          component: <VenueSearchField {...chosen} name="venueId" ariaLabel={t("venue")} />,
        },
        {
          value: "series",
          label: t("series"),
          component: <SeriesField {...chosen} name="seriesId" ariaLabel={t("series")} />,
        },
      ]}
    />
  );
}

interface SeriesFieldProps {
  brandId: string;
  name: string;
  required: string;
  ariaLabel: string;
}

/** Takes one of the brand's series, one that its events suggest, or a new one. */
function SeriesField({ brandId, name, ...frame }: SeriesFieldProps) {
  const { t } = useTranslation("socialSeries", { keyPrefix: "suggestions" });
  const { t: common } = useTranslation();
  // Chips and modal both get this setter as onCreated, so a new series is chosen at once in the
  // picker above them.
  const { set } = useField<string>(name);
  // Undefined shows the two buttons, "event" shows the event picker, and an object opens the modal
  // with those values. An empty object counts too, which is how a blank form opens. Closing or
  // cancelling goes back to undefined.
  const [step, setStep] = useState<"event" | Partial<SeriesFormValues>>();
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <SeriesPickerField brandId={brandId} name={name} {...frame} />
      <SeriesSuggestionChips brandId={brandId} onCreated={set} />
      {step === "event" ? (
        <div className="tw:flex tw:flex-col tw:gap-2">
          <p className="tw:text-sm tw:text-ink-soft">{t("startFromEventHint")}</p>
          <EventPicker
            brandId={brandId}
            ariaLabel={t("startFromEvent")}
            value=""
            onChange={(id: string, option) =>
              id && setStep({ ...seriesFormValuesFromEvent(option?.label ?? ""), eventIds: [id] })
            }
          />
          <Button variant="tertiary" size="xs" fitContent onClick={() => setStep(undefined)}>
            {common("cancel")}
          </Button>
        </div>
      ) : (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button variant="tertiary" size="xs" onClick={() => setStep("event")}>
            {t("startFromEvent")}
          </Button>
          <Button variant="tertiary" size="xs" onClick={() => setStep({})}>
            {t("newSeries")}
          </Button>
        </div>
      )}
      {typeof step === "object" && (
        <SeriesFormModal brandId={brandId} initialValues={step} onCreated={set} onClose={() => setStep(undefined)} />
      )}
    </div>
  );
}
