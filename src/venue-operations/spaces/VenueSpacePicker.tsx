/*
 * Offers a brand's spaces for selection, as a standalone select and as a form field. Both take
 * their options, loading state and messages from `useSpaceSelect`, so they label spaces alike;
 * only the standalone one can offer "all spaces".
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { FieldProps } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { Select } from "@/kit/select/Select";
import { spacesQuery } from "./spaces";
import { useVenueWork } from "../work/venue-work";

function useSpaceSelect(allowAll = false) {
  const { t } = useTranslation("venueOps");
  const { brandId } = useVenueWork();
  const { data: spaces = [], isLoading } = useQuery(spacesQuery(brandId));
  // A capacity is mentioned only above 0: a space for 300 gets the label with its capacity, one
  // with 0 just its name.
  const options = spaces.map(({ id, name, capacity }) => ({
    value: id,
    label: capacity > 0 ? t("spaces.nameWithCapacity", { name, capacity }) : name,
  }));
  // "All" is an ordinary option with the value "", so it is found and reported like any space. The
  // message about there being no spaces replaces the select's own only while the list is empty.
  return {
    options: allowAll ? [{ value: "", label: t("shared.allSpaces") }, ...options] : options,
    isLoading,
    placeholder: t("shared.chooseSpace"),
    noOptionsMessage: spaces.length ? undefined : t("spaces.empty.title"),
  };
}

interface VenueSpacePickerProps {
  /** The space's id; "" for none, or with `allowAll` for all. */
  value: string;
  onChange: (value: string) => void;
  allowAll?: boolean;
  id?: string;
  ariaLabel?: string;
}

export function VenueSpacePicker({ value, onChange, allowAll, id, ariaLabel }: VenueSpacePickerProps) {
  const { t } = useTranslation("venueOps");
  const select = useSpaceSelect(allowAll);
  // The select works with whole options but callers with ids, so both directions are translated
  // here. An id not among the options, as while they load, shows as no choice, and clearing
  // reports "".
  return (
    <Select
      {...select}
      id={id}
      ariaLabel={ariaLabel ?? t("shared.space")}
      value={select.options.find((option) => option.value === value) ?? null}
      onChange={(option) => onChange(option?.value ?? "")}
    />
  );
}

/** The same in a form. */
export function VenueSpaceField(props: FieldProps<string>) {
  const { t } = useTranslation("venueOps");
  // `props` come last, so a caller can override the label or any option set here. A required field
  // can't be cleared.
  return <SelectField label={t("shared.space")} {...useSpaceSelect()} isClearable={!props.required} {...props} />;
}
