/*
 * Lets the user switch on the event's types or, on the partner domain, its categories and genres.
 * Both variants share one grid of toggles, which is given the form's current flags and reports a
 * complete new set after each click. The saved event is used only to decide which toggles are
 * offered, never whether they are on.
 */
import { useTranslation } from "react-i18next";
import { FormControl } from "@/kit/form/FormControl";
import { Hint } from "@/kit/popups/Hint";
import { Toggle } from "@/kit/inputs/Toggle";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { EVENT_TYPES, eventTypeLabel } from "../../event-types";
import { chosenKeys, keptPrimaryType } from "../../form/field-rules";
import { useEventFields } from "../../form/useEventFields";
import { flagsOf, type DetailsValues } from "../details-values";
import { FormCard } from "./FormCard";

// The partner domain's own lists, whose labels are their keys.
const CATEGORIES = ["Club Night", "Live Music", "Festival", "Day Party", "Comedy", "Art", "Food & Drink", "Sport"];
const GENRES = ["House", "Techno", "Drum & Bass", "Hip-Hop", "R&B", "Latin", "Pop", "Rock", "Jazz", "Disco"];

interface TogglesProps {
  names: readonly string[];
  /** What the saved event holds: one of these that isn't on the list is offered too, so that it can be turned off. */
  saved?: Record<string, boolean> | null;
  /**
   * What the form holds now; a missing key counts as off.
   */
  flags: Record<string, boolean>;
  labelOf: (name: string) => string;
  /**
   * Gets the whole new set, not just the toggle that was clicked, so a caller can put it in place
   * of the old one.
   */
  onChange: (flags: Record<string, boolean>) => void;
}

/**
 * With A and B on the list and C on in the saved event, the grid shows A, B and C; the Set keeps a
 * name found in both from appearing twice. C stays visible after it is turned off, because the
 * extra names come from the saved event and not from the form, so the user can still turn it on
 * again.
 */
function Toggles({ names, saved, flags, labelOf, onChange }: TogglesProps) {
  return (
    <div className="tw:grid tw:gap-x-4 tw:gap-y-3 tw:min-[360px]:grid-cols-2 tw:md:grid-cols-3">
      {[...new Set([...names, ...chosenKeys(saved ?? {})])].map((name) => (
        <Toggle
          key={name}
          onText={labelOf(name)}
          checked={!!flags[name]}
          onChange={(_, isOn) => onChange(flagsOf(chosenKeys({ ...flags, [name]: isOn })))}
        />
      ))}
    </div>
  );
}

export function TypeCard() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const { values, updateField, updateFields, errorOf } = useEventFields<DetailsValues>();
  // Read from the form, so the choice of a primary type comes and goes with the toggles: one type
  // hides it, and two show three options, the first of them the automatic one with an empty value.
  const chosen = chosenKeys(values.eventType);
  // The types and the primary type change in a single updateFields call. Split in two, the form
  // would for a moment hold the new types beside a primary type that may no longer be among them.
  return (
    <FormCard name="type" required>
      <FormControl
        data-field-name="eventType"
        error={errorOf("eventType")}
        hint={chosen.length > 0 && t("eventForm.eventTypeRemovalHint")}
        className="tw:gap-3"
      >
        <Toggles
          names={EVENT_TYPES}
          saved={event.eventType}
          flags={values.eventType}
          labelOf={(type) => eventTypeLabel(type, t)}
          onChange={(eventType) =>
            updateFields({ eventType, primaryEventType: keptPrimaryType(eventType, values.primaryEventType) })
          }
        />
      </FormControl>
      {chosen.length > 1 && (
        <div className="tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:pt-4">
          <TwRadioGroupField
            label={t("eventForm.primaryEventType")}
            value={values.primaryEventType}
            onChange={(type) => updateField("primaryEventType", type)}
            groups={[
              { value: "", label: t("eventForm.primaryEventTypeAutomatic") },
              ...chosen.map((type) => ({ value: type, label: eventTypeLabel(type, t) })),
            ]}
          />
          <Hint text={t("eventForm.primaryEventTypeHelp")} />
        </div>
      )}
    </FormCard>
  );
}

/** In place of the event's types on the partner domain, which needs one category or genre at least. */
export function PartnerListingCards() {
  const { t } = useTranslation("events");
  const listing = useOpenEvent().vlEventMetadataObj;
  // "oneOfTags" is no field with a value but the name under which the error for categories and
  // genres together is filed. The added type lets errorOf accept it.
  const { values, updateField, errorOf } = useEventFields<DetailsValues & { oneOfTags?: never }>();
  // The field name picks the saved flags, the form's flags and the translation key alike. A genre
  // without a translation shows its own name, so "House" stays "House".
  const toggles = (field: "eventCategory" | "eventGenres", names: string[]) => (
    <Toggles
      names={names}
      saved={listing?.[field]}
      flags={values[field]}
      labelOf={(name) => t(`eventTaxonomy.${field}_${name}`, { defaultValue: name })}
      onChange={(flags) => updateField(field, flags)}
    />
  );
  // The shared error appears once, under the genres, although it concerns the categories as well.
  return (
    <>
      <FormCard name="categories" required>
        {toggles("eventCategory", CATEGORIES)}
      </FormCard>
      <FormCard name="genres" required>
        <FormControl data-field-name="oneOfTags" error={errorOf("oneOfTags")}>
          {toggles("eventGenres", GENRES)}
        </FormControl>
      </FormCard>
    </>
  );
}
