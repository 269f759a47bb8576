/*
 * Draws the cards of the alternative view form: details, venue, images and description. They share
 * one set of form values through useEventFields, and the event that is open supplies what a view
 * has not filled in. Each part sits in an Override named after a check in those values. Its
 * onCheck sets that check and, in the same update, puts starting values in the fields, so that an
 * organiser edits a copy of the event's data and not an empty form.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { RichTextArea } from "@/kernel/uploads/RichTextArea";
import { Button } from "@/kit/actions/Button";
import { CollapsibleCard, type CollapsibleCardProps } from "@/kit/layout/CollapsibleCard";
import { FormField } from "@/kit/form/FormField";
import { Textarea } from "@/kit/inputs/Textarea";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { cutText } from "@/kit/values/cut-text";
import { BackgroundFields, TitleImageFields } from "../form/artwork-fields";
import { DateField, ImageField, ToggleField } from "../form/fields";
import { venueFlagsConfig } from "../form/form-config";
import { filledOnly, languageLabel } from "../form/languages";
import { useEventFields } from "../form/useEventFields";
import { AddressFields } from "../form/venue/AddressFields";
import { toVenueValues } from "../form/venue/venue-values";
import { toFormClock } from "../form/wall-clock";
import type { AlternativeViewFormValues as Values } from "./alternative-view";
import { Override } from "./Override";

/**
 * Caps both the typed title and the one copied from the event, so a copied name fits the field
 * that it lands in.
 */
const TITLE_LIMIT = 65;

/**
 * The props are spread last, so a caller that passes contentClassName replaces this column layout
 * and does not add to it.
 */
export const ViewCard = (props: CollapsibleCardProps) => (
  <CollapsibleCard contentClassName="tw:flex tw:flex-col tw:gap-3" {...props} />
);

export function ViewDetailsCard() {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const event = useOpenEvent();
  const { values, updateFields } = useEventFields<Values>();
  // Each date falls back on its own: a view with a start but no end keeps its start and takes the
  // event's end. Event dates go through toFormClock first, because the fields hold the form's own
  // clock format.
  const dates = {
    startDate: values.startDate || toFormClock(event.startDate),
    endDate: values.endDate || toFormClock(event.endDate),
  };
  // A title that the view already has wins, so ticking the check again does not overwrite it with
  // the event's name.
  const title = values.title || cutText(event.displayName, TITLE_LIMIT);
  return (
    <ViewCard title={t("eventDetails")} icon="info">
      <Override
        name="titleCheck"
        isAlwaysShown
        label={t("overrideEventName")}
        onCheck={() => updateFields({ titleCheck: true, title })}
      >
        <TextField
          name="title"
          id="view-title"
          label={t("eventName")}
          required={values.titleCheck}
          disabled={!values.titleCheck}
          maxLength={TITLE_LIMIT}
        />
      </Override>
      <Override
        name="dateCheck"
        isAlwaysShown
        label={t("overrideEventDate")}
        onCheck={() => updateFields({ dateCheck: true, ...dates })}
      >
        <FieldRow>
          <DateField
            isStart
            name="startDate"
            htmlFor="view-start"
            label={t("eventStartDate")}
            required={values.dateCheck}
            disabled={!values.dateCheck}
          />
          <DateField
            isEnd
            usualDay={values.startDate}
            name="endDate"
            htmlFor="view-end"
            label={t("eventEndDate")}
            required={values.dateCheck}
            disabled={!values.dateCheck}
          />
        </FieldRow>
      </Override>
    </ViewCard>
  );
}

/**
 * The disclosure date is drawn only while flagHidden is set, and its hint goes away once a date is
 * filled in. The idPrefix and the "view-" ids mark these inputs as the view's.
 */
export function ViewVenueCard() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const { values, updateFields } = useEventFields<Values>();
  // The venue name decides for the whole address. When it is empty, the event's venue is copied
  // in; when it is filled, spreading false adds nothing and the view's own venue stays untouched,
  // even where other parts of it are blank.
  const start = () => updateFields({ venueDetailsCheck: true, ...(!values.venueName && toVenueValues(event.venue)) });
  return (
    <ViewCard title={t("altVenue.venueDetails")} icon="location-pin">
      <Override name="venueDetailsCheck" label={t("altVenue.overrideVenueDetails")} onCheck={start}>
        <AddressFields idPrefix="view-" />
        <ToggleField name="flagDisabled" label={t("altVenue.disabledAccess")} />
        <ToggleField name="flagHidden" label={venueFlagsConfig().hideToggleLabel ?? t("venue.hideLocation")} />
        {values.flagHidden && (
          <FieldRow>
            <DateField
              name="hideUntil"
              htmlFor="view-hide-until"
              label={t("altVenue.locationDisclosureDate")}
              hint={values.hideUntil ? undefined : t("details.questions.locationDisclosure.body")}
            />
          </FieldRow>
        )}
        <FormField name="locationInformation" label={t("altVenue.locationInformation")}>
          {({ field }) => (
            <Textarea {...field} rows={2} autoResize placeholder={t("altVenue.locationInformationPlaceholder")} />
          )}
        </FormField>
      </Override>
    </ViewCard>
  );
}

/** A field for each of the event's languages; where it has several, each is overridden on its own. */
function PerLanguage(props: { checks: "posterChecks" | "descriptionChecks"; children: (code: string) => ReactNode }) {
  // With a single language the field stands directly under the card's own override, as a second
  // check for the same thing would be redundant. With two, say en and de, there are two nested
  // overrides, named "posterChecks.en" and "posterChecks.de" for the images.
  const { t } = useTranslation("events");
  const { languages } = useEventFields<Values>().values;
  return languages.map((code) =>
    languages.length === 1 ? (
      <div key={code} className="tw:contents">
        {props.children(code)}
      </div>
    ) : (
      <Override key={code} name={`${props.checks}.${code}`} label={languageLabel(code, t)}>
        {props.children(code)}
      </Override>
    ),
  );
}

export function ViewImagesCard() {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const event = useOpenEvent();
  const { values, updateFields } = useEventFields<Values>();
  // Merged per language with the view's entries last, so they win. If the event has posters for en
  // and de and the view has its own for de, the result is the event's en poster and the view's de
  // poster.
  const imageURLs = { ...filledOnly(event.imageURLs), ...filledOnly(values.imageURLs) };
  // Holds the view's picture only if the background is overridden, not automatic and actually
  // chosen. Otherwise it is falsy, and the title image preview below falls back to the event's
  // background and then to its blurred one.
  const ownBackground = values.backgroundCheck && !values.autoBackground && values.backgroundImage;
  return (
    <ViewCard title={t("eventImages")} icon="image">
      <Override
        name="imageURLsCheck"
        label={t("overrideEventImage")}
        onCheck={() => updateFields({ imageURLsCheck: true, imageURLs })}
      >
        <PerLanguage checks="posterChecks">
          {(code) => (
            <ImageField
              name={`imageURLs.${code}`}
              errorName="imageURLs"
              label={t("addFlyerPoster")}
              subLabel={t("flyerPixelHint")}
            />
          )}
        </PerLanguage>
      </Override>
      <Override
        name="backgroundCheck"
        label={t("overrideAutoBackground")}
        onCheck={() => updateFields({ backgroundCheck: true, autoBackground: false })}
      >
        <BackgroundFields name="backgroundImage" />
      </Override>
      <Override
        name="eventLogoCheck"
        label={t("overrideEventLogo")}
        onCheck={() => updateFields({ eventLogoCheck: true, useImageInsteadOfTitle: true })}
      >
        <TitleImageFields backgroundImageUrl={ownBackground || event.backgroundURL || event.blurredBackgroundUrl} />
      </Override>
    </ViewCard>
  );
}

export function ViewDescriptionCard() {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const event = useOpenEvent();
  const { values, updateField, updateFields } = useEventFields<Values>();
  // The same merge as for the posters: text already written for the view stays, and the event's
  // text fills the other languages.
  const descriptions = { ...filledOnly(event.descriptions), ...filledOnly(values.descriptions) };
  // Replaces the whole map with a copy in which one language differs, so the other languages must
  // be spread in or their text would be lost. The clear button writes an empty string through
  // here, which then disables that button.
  const write = (code: string, html: string) => updateField("descriptions", { ...values.descriptions, [code]: html });
  return (
    <ViewCard title={t("eventDescription")} icon="edit">
      <Override
        name="descriptionsCheck"
        label={t("overrideEventDescription")}
        onCheck={() => updateFields({ descriptionsCheck: true, descriptions })}
      >
        <PerLanguage checks="descriptionChecks">
          {(code) => (
            <>
              <RichTextArea
                id={`view-description-${code}`}
                aria-label={t("eventDescription")}
                value={values.descriptions[code]}
                onChange={(html) => write(code, html)}
              />
              <Button
                variant="tertiary"
                size="sm"
                fitContent
                disabled={!values.descriptions[code]}
                onClick={() => write(code, "")}
              >
                {t("clearAndUseDefault")}
              </Button>
            </>
          )}
        </PerLanguage>
      </Override>
    </ViewCard>
  );
}
