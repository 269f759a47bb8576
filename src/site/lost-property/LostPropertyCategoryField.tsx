/*
 * Edits the form's `category`, a text or null, through a select and, for own words, a text box
 * below it. The user's last choice in the select decides whether the box is shown; before any
 * choice, the value does.
 */
import { useState } from "react";
import { Field } from "@/kit/form/Field";
import { Input } from "@/kit/inputs/Input";
import { Select } from "@/kit/select/Select";
import { useLostPropertyLabels } from "./useLostPropertyLabels";

const CATEGORIES = ["phone", "keys", "bag", "wallet", "clothing", "glasses", "other"];
const OWN_WORDS = "own-words";

/** What kind of thing it is: a known kind, one's own words, or nothing. It is the form's `category`. */
export function LostPropertyCategoryField() {
  const { t, categoryLabel } = useLostPropertyLabels();
  // Undefined until the user picks something. Afterwards it keeps the text box open even while the
  // box is empty and the value is null.
  const [isChosen, setOwnWords] = useState<boolean>();
  const options = [
    { value: "", label: t("lostProperty.form.noCategory") },
    ...CATEGORIES.map((value) => ({ value, label: categoryLabel(value) })),
    { value: OWN_WORDS, label: t("lostProperty.form.ownWords") },
  ];
  return (
    <Field<string | null> name="category" label={t("lostProperty.form.category")}>
      {({ id, value, set, leave }) => {
        // Before any choice, "umbrella" is not a known kind and opens the text box, "keys" is
        // selected as it is, and null selects the empty option.
        const hasOwnWords = isChosen ?? (!!value && !CATEGORIES.includes(value));
        const selected = hasOwnWords ? OWN_WORDS : (value ?? "");
        return (
          <div className="tw:flex tw:flex-col tw:gap-2">
            <Select
              id={id}
              options={options}
              value={options.find((option) => option.value === selected)}
              onChange={(option) => {
                // Without this, picking own words a second time would wipe what was typed.
                if (option?.value === selected) return;
                const isKnown = CATEGORIES.includes(option?.value ?? "");
                setOwnWords(option?.value === OWN_WORDS);
                // Own words and no category both start from null, so the `own-words` marker is not
                // stored as a category.
                set(isKnown ? option!.value : null);
              }}
              onBlur={leave}
            />
            {hasOwnWords && (
              <Input
                aria-label={t("lostProperty.form.ownWords")}
                value={value ?? ""}
                onChange={({ target }) => set(target.value || null)}
                onBlur={leave}
              />
            )}
          </div>
        );
      }}
    </Field>
  );
}
