// What the event's page shows: its texts, pictures and links.
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { RichTextArea } from "@/kernel/uploads/RichTextArea";
import { Button } from "@/kit/actions/Button";
import { ColorInput } from "@/kit/inputs/ColorInput";
import { Select } from "@/kit/select/Select";
import { TagsInput } from "@/kit/inputs/TagsInput";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { BackgroundFields, PosterFields, TitleImageFields } from "../../form/artwork-fields";
import { ImageField, ToggleField } from "../../form/fields";
import { useIsVlDomain } from "../../form/form-config";
import { DEFAULT_LANGUAGE, filledOnly, firstLanguageOf, languageOptions, languagesOf } from "../../form/languages";
import { useEventFields } from "../../form/useEventFields";
import type { DetailsValues } from "../details-values";
import { FormCard } from "./FormCard";

/** The language whose text or poster a card shows, and the select that changes it. */
function useLanguage(name: "descriptions" | "imageURLs", ariaLabel: string) {
  const { t } = useTranslation("events");
  // Reads both the texts and the posters, whichever of the two the calling card shows, because the
  // options below are built from both.
  const { values } = useEventFields<DetailsValues>();
  const { descriptions, imageURLs } = values;
  // The function runs on the first render only, so filling in or clearing a text later doesn't
  // switch the language under the user. Each card that calls this hook has its own choice.
  const [language, setLanguage] = useState(() => firstLanguageOf(values[name]));
  // Both cards pass the same two maps, so they offer the same languages. Entries that are empty
  // are filtered out first, so a language whose text has been cleared doesn't count as filled in.
  const options = languageOptions(languagesOf(filledOnly(descriptions), filledOnly(imageURLs)), t);
  const select = (
    <Select
      size="sm"
      ariaLabel={ariaLabel}
      options={options}
      value={options.find(({ value }) => value === language)}
      onChange={(option) => option && setLanguage(String(option.value))}
      className="tw:w-39 tw:sm:w-50"
    />
  );
  // The select is handed back as an element, so that the card can put it in its header while using
  // the language in its body.
  return { language, select };
}

/**
 * Edits one language's text at a time. The others stay in the form's values while they are out of
 * sight.
 */
export function DescriptionCard() {
  const { t } = useTranslation("events");
  const { values, updateField, errorOf } = useEventFields<DetailsValues>();
  const { language, select } = useLanguage("descriptions", t("details.descriptionLanguage"));
  // Copies the other languages along, since the whole map is replaced. Clearing writes an empty
  // string under the language and leaves its key in place: with en and de filled in, clearing de
  // gives en unchanged and de as "".
  const write = (html: string) => updateField("descriptions", { ...values.descriptions, [language]: html });
  // The key on the text area makes React build a new editor for each language, so no state of the
  // editor for one text is carried over to the next. The button to clear shows for languages other
  // than the default, which has nothing to fall back on, and is disabled once the text is empty.
  return (
    <FormCard name="description" rightAction={select} data-walkthrough="event-edit-description">
      <div data-field-name="descriptions">
        <RichTextArea
          key={language}
          id={`description-${language}`}
          aria-label={t("onlineEventForm.eventDescription")}
          value={values.descriptions[language]}
          error={errorOf("descriptions")}
          onChange={write}
        />
      </div>
      {language !== DEFAULT_LANGUAGE && (
        <Button
          variant="tertiary"
          size="sm"
          fitContent
          disabled={!values.descriptions[language]}
          onClick={() => write("")}
        >
          {t("onlineEventForm.clearAndUseDefault")}
        </Button>
      )}
    </FormCard>
  );
}

/**
 * The chosen language applies to the poster alone. The background, title image and button colour
 * are the same for every language.
 */
export function ImagesCard() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const { values, updateField, errorOf } = useEventFields<DetailsValues>();
  const { language, select } = useLanguage("imageURLs", t("details.imageLanguage"));
  // The event's blurred background stands in when the automatic one is switched on, even if a
  // picture of its own is still in the form, and also when it is switched off but no picture has
  // been given. Only a backgroundURL with autoBackground off is used as it is.
  const background = (!values.autoBackground && values.backgroundURL) || event.blurredBackgroundUrl;
  return (
    <FormCard name="images" rightAction={select} data-walkthrough="event-edit-images">
      <PosterFields
        language={language}
        label={t("onlineEventForm.addFlyerPoster")}
        subLabel={t("onlineEventForm.flyerPixelHint")}
      />
      <BackgroundFields name="backgroundURL" />
      <TitleImageFields backgroundImageUrl={background} />
      <FieldRow>
        <div data-field-name="buttonColour">
          <ColorInput
            label={t("eventForm.buttonColour")}
            ariaLabel={t("eventForm.buttonColour")}
            value={values.buttonColour}
            error={errorOf("buttonColour")}
            onChange={(colour) => updateField("buttonColour", colour)}
          />
        </div>
      </FieldRow>
    </FormCard>
  );
}

export function ShareImagesCard() {
  const { t } = useTranslation("events", { keyPrefix: "eventForm" });
  const { ogImage, twitterImage } = useEventFields<DetailsValues>().values;
  // One of the two pictures is enough for the card to count as used.
  return (
    <FormCard name="shareImages" isUnused={!ogImage && !twitterImage}>
      <FieldRow>
        <ImageField name="ogImage" label={t("facebookOpenGraphImage")} subLabel={t("ogImagePixelHint")} />
        <ImageField name="twitterImage" label={t("xCardImage")} subLabel={t("xCardPixelHint")} />
      </FieldRow>
    </FormCard>
  );
}

export function TagsCard() {
  const { t } = useTranslation("events", { keyPrefix: "eventForm" });
  const isVlDomain = useIsVlDomain();
  const { values, updateField } = useEventFields<DetailsValues>();
  // The same tags field is called artists on a VL domain. The title is passed on to the card,
  // where it takes the place of the one in the table, and also names the input for screen readers.
  const title = t(isVlDomain ? "artists" : "tags");
  return (
    <FormCard name="tags" title={title}>
      <TagsInput
        aria-label={title}
        value={values.tags}
        placeholder={isVlDomain ? t("addAnArtist") : undefined}
        allowSpaces
        addOnBlur
        onChange={(tags) => updateField("tags", tags)}
      />
    </FormCard>
  );
}

export function LinksCard() {
  const { t } = useTranslation("events");
  // The kind of event comes from the saved event, while the links below come from the form's
  // current values.
  const { isOnlineEvent } = useOpenEvent();
  const { externalUrl, facebookEvent } = useEventFields<DetailsValues>().values;
  // An online event gets the social card, with the hashtag and without the external link, and that
  // card is never marked as unused here. These fields match the lists in cards.ts, where online
  // events have facebookEvent and twitterHashtag under social and nothing under links.
  return (
    <FormCard name={isOnlineEvent ? "social" : "links"} isUnused={!isOnlineEvent && !externalUrl && !facebookEvent}>
      <FieldRow>
        {!isOnlineEvent && (
          <TextField
            name="externalUrl"
            label={t("ticketOptions.externalUrl")}
            hint={t("ticketOptions.externalUrlText")}
            placeholder="https://"
          />
        )}
        <TextField name="facebookEvent" label={t("onlineEventForm.facebookEventUrl")} placeholder="https://" />
        {isOnlineEvent && (
          <TextField name="twitterHashtag" label={t("onlineEventForm.officialEventHashtag")} placeholder="#" />
        )}
      </FieldRow>
    </FormCard>
  );
}

export function ConfirmationTextCard() {
  const { t } = useTranslation("events", { keyPrefix: "eventForm" });
  const { values, updateField, errorOf } = useEventFields<DetailsValues>();
  // Neither field depends on the other: the switch for using the text as the main confirmation
  // shows even while the text is empty.
  return (
    <FormCard name="confirmation">
      <RichTextArea
        id="customConfirmationPageText"
        aria-label={t("customConfirmationText")}
        height={300}
        value={values.customConfirmationPageText}
        error={errorOf("customConfirmationPageText")}
        onChange={(html) => updateField("customConfirmationPageText", html)}
      />
      <ToggleField name="customConfirmationPageTextFullReplacement" label={t("useAsMainConfirmationText")} />
    </FormCard>
  );
}
