/*
 * Joins a form field to a picker that offers the known categories, no category, or a free-text
 * word. The form holds a plain string, empty for none, while the picker speaks null, so the field
 * wrapper converts both ways. Whether the text box shows depends on the current value and on one
 * piece of local state in the picker.
 */
import { useState } from "react";
import { Field } from "@/kit/form/Field";
import { Input } from "@/kit/inputs/Input";
import { Select } from "@/kit/select/Select";
import { INCIDENT_CATEGORIES, useStaffingLabels } from "../rota/useStaffingLabels";

const OWN = "own";

/** The type of an incident or a risk: a known one, or a word of the organiser's own. */
export function IncidentCategoryField({ name = "category", noneLabel }: { name?: string; noneLabel?: string }) {
  const { t } = useStaffingLabels();
  return (
    <Field<string> name={name} label={t("incidents.form.category")}>
      {({ id, value, set, leave }) => (
        <IncidentCategoryPicker
          id={id}
          value={value || null}
          noneLabel={noneLabel ?? t("incidents.noCategory")}
          onChange={(category) => {
            set(category ?? "");
            leave();
          }}
        />
      )}
    </Field>
  );
}

interface PickerProps {
  id: string;
  value: string | null;
  onChange: (category: string | null) => void;
  noneLabel: string;
}

function IncidentCategoryPicker({ id, value, onChange, noneLabel }: PickerProps) {
  const { t, categories } = useStaffingLabels();
  // While one types, a word of one's own may read like a known one.
  const [isTyped, setTyped] = useState(false);
  // A stored word such as "Dry ice" is not in INCIDENT_CATEGORIES, so the text box opens with it.
  // A null value keeps the box open only through isTyped.
  const isOwn = isTyped || (!!value && !INCIDENT_CATEGORIES.some((known) => known === value));
  const options = [
    { value: "", label: noneLabel },
    ...categories,
    { value: OWN, label: t("incidents.form.categoryOwn") },
  ];
  const chosen = isOwn ? OWN : (value ?? "");

  function choose(option: string) {
    // Picking OWN a second time would otherwise send null and wipe the word already typed.
    if (option === chosen) return;
    setTyped(option === OWN);
    // OWN marks a menu entry, so picking it sends null rather than the marker itself.
    onChange(option === OWN ? null : option || null);
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <Select
        id={id}
        options={options}
        value={options.find((option) => option.value === chosen)}
        onChange={(option) => choose(option?.value ?? "")}
      />
      {isOwn && (
        <Input
          aria-label={t("incidents.form.categoryOwnPlaceholder")}
          placeholder={t("incidents.form.categoryOwnPlaceholder")}
          value={value ?? ""}
          onChange={({ target }) => {
            setTyped(true);
            onChange(target.value || null);
          }}
        />
      )}
    </div>
  );
}
