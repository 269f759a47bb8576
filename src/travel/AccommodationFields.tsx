/*
 * Renders the inputs for a place to stay and writes them into the surrounding form. Picking a
 * search result fills the name and address fields below, which can still be edited by hand. All
 * field names share one prefix, so the same inputs fit a form of their own or a nested part of a
 * larger one.
 */
import { useTranslation } from "react-i18next";
import { RichTextField } from "@/kernel/form/upload-fields";
import { PlaceSearch } from "@/kernel/places/PlaceSearch";
import { Field } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";

const TYPES = ["hotel", "apartment", "house", "other"] as const;

/**
 * The prefix is joined to the field names as it is, so it must bring its own final dot:
 * "accommodation." gives "accommodation.name".
 */
interface AccommodationFieldsProps {
  /** Where the place lies in the form around it, such as "accommodation."; nowhere deeper unless given. */
  path?: string;
  showSpecification?: boolean;
}

/** A hotel or another place to stay: found on the map, or typed. Needs the `events` catalogue. */
export function AccommodationFields({ path = "", showSpecification = true }: AccommodationFieldsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays" });
  const form = useForm<Record<string, unknown>>();
  return (
    <>
      <PlaceSearch
        label={t("search")}
        onPick={({ name, formatted_address: address }) => {
          // A result without a name leaves the typed one, while the address is always replaced, so
          // that an old address can't stay beside a new place.
          if (name) form.set(`${path}name`, name);
          form.set(`${path}address`, address ?? "");
          return undefined;
        }}
      />
      <TextField name={`${path}name`} label={t("name")} required />
      <Field<string> name={`${path}type`} label={t("type")}>
        {({ value, set }) => (
          <SegmentedSwitch
            isFullWidth
            ariaLabel={t("type")}
            options={TYPES.map((type) => ({ value: type, label: t(`types.${type}`) }))}
            value={value as (typeof TYPES)[number]}
            onChange={set}
          />
        )}
      </Field>
      <TextField name={`${path}address`} label={t("address")} />
      {showSpecification && <RichTextField name={`${path}specification`} label={t("specification")} />}
    </>
  );
}
