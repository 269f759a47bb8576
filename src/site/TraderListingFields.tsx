import { FieldRow } from "@/kit/form/Field";
import { SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { splitNames } from "@/kit/inputs/add-tags";
import { KINDS } from "./trader-kinds";
import { useTraderLabels } from "./useTraderLabels";

/** What the public reads of a trader. */
export function TraderListingFields({ descriptionLabel }: { descriptionLabel?: string }) {
  const { t, kindLabel } = useTraderLabels();
  return (
    <>
      <TextField name="name" label={t("directory.fields.name")} required maxLength={200} />
      <TextAreaField
        name="description"
        label={descriptionLabel ?? t("directory.fields.description")}
        maxLength={1000}
      />
      <FieldRow>
        <SelectField
          name="kind"
          label={t("directory.fields.kind")}
          options={KINDS.map((value) => ({ value, label: kindLabel(value) }))}
        />
        <TagsField
          // With commas, as the placeholder has them. On a phone a comma is no key that could end a word.
          split={splitNames}
          name="tags"
          label={t("directory.fields.tags")}
          placeholder={t("directory.fields.tagsPlaceholder")}
        />
      </FieldRow>
      <FieldRow>
        <TextField name="website" label={t("directory.fields.website")} inputMode="url" />
        <TextField name="instagram" label={t("directory.fields.instagram")} />
      </FieldRow>
    </>
  );
}
