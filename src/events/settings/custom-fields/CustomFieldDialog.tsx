/*
 * Creates or edits one custom field of an event in a dialog. A `field` with an `id` is being
 * edited, one without is new; this selects the titles and decides whether the name may follow the
 * label. The dialog holds the draft, checks it against the event's groups, and hands it over
 * together with the values it started from. A save then refreshes the event's custom fields.
 */
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, NumberField, SelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import {
  customFieldsPath,
  customFieldsQuery,
  FIELD_TYPES,
  hasOptions,
  nameOfLabel,
  saveCustomField,
  TOGGLES,
  validateCustomField,
} from "./custom-fields";
import type { CustomField, CustomFieldGroup } from "./custom-fields";

interface CustomFieldDialogProps {
  eventId: string;
  field: CustomField;
  groups: CustomFieldGroup[];
  onClose: () => void;
}

export function CustomFieldDialog({ eventId, field, groups, onClose }: CustomFieldDialogProps) {
  const { t } = useTranslation();
  // The starting values go along with the edited ones, so that the save can tell this person's
  // changes from what was there before.
  const save = useWrite({
    write: (edit: Record<"values" | "saved", CustomField>, attempt) => saveCustomField(eventId, edit, attempt),
    refreshes: { path: customFieldsPath(eventId) },
    success: t("events:eventSettings.customFields.saved"),
  });
  // Spreads the event's query and flattens its groups, so that the field can be looked up in a
  // single list: groups of 3 and 2 fields give one array of 5. The dialog compares that entry,
  // without its options, with the draft's origin.
  const fields = {
    ...customFieldsQuery(eventId),
    select: (all: CustomFieldGroup[]) => all.flatMap((group) => group.fields),
  };
  // Turns each problem's key into its text and keeps the field name it belongs to. No problems
  // give an empty object.
  const validate = (draft: CustomField) =>
    Object.fromEntries(
      Object.entries(validateCustomField(draft, groups)).map(([name, key]) => [
        name,
        t(`customFieldValidation.${key}`),
      ]),
    );
  // For a new field, the name follows the label only while it equals what the previous label
  // gives; once it is typed by hand, it stays. An existing field's name is left alone when its
  // label changes. A new type clears the default value, which may not suit it, and a type with
  // options gets one empty row if there are none. Options already entered are only hidden by a
  // type without them, and reappear on switching back.
  return (
    <FormDialog
      title={t(field.id ? "updateCustomField" : "createCustomField")}
      submitLabel={t(field.id ? "update" : "create")}
      containerId="custom-field-modal-body"
      initialValues={field}
      // Several people add options, which are merged.
      now={asListed(fields, field, ({ options: _, ...saved }) => saved)}
      validate={validate}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <TextField
            name="label"
            label={t("label")}
            hint={t("events:eventSettings.customFields.labelHint")}
            required
            isFirst
            onChange={(label) =>
              !field.id && values.name === nameOfLabel(values.label) && patch({ name: nameOfLabel(label) })
            }
          />
          <FieldRow>
            <SelectField
              name="type"
              label={t("type")}
              options={FIELD_TYPES.map((value) => ({ value, label: t(`customFieldTypes.${value}`) }))}
              required
              onChange={(type) =>
                patch({
                  defaultValue: "",
                  ...(hasOptions(type) && !values.options.length && { options: [{ value: "" }] }),
                })
              }
            />
            <TextField name="name" label={t("name")} hint={t("events:eventSettings.customFields.nameHint")} required />
          </FieldRow>
          {hasOptions(values.type) && (
            <RowsField
              name="options"
              label={<>{t("events:eventSettings.customFields.options")}</>}
              newRow={{ value: "" }}
              addLabel={t("events:eventSettings.customFields.addOption")}
            >
              {(at, _, index) => (
                <TextField
                  name={`${at}.value`}
                  aria-label={t("events:eventSettings.customFields.option", { number: index + 1 })}
                />
              )}
            </RowsField>
          )}
          <FieldRow>
            {!["checkbox", "file"].includes(values.type) && <TextField name="defaultValue" label={t("defaultValue")} />}
            <NumberField name="order" label={t("events:eventSettings.customFields.order")} />
          </FieldRow>
          <FieldRow>
            {TOGGLES.map((name) => (
              <CheckboxField key={name} name={name} label={t(`customFieldToggles.${name}`)} />
            ))}
          </FieldRow>
        </>
      )}
    </FormDialog>
  );
}
