/*
 * Asks for the label, section, scope and `isPii` of a new field and creates it from a candidate.
 * The form starts from the candidate's own key and section, and what the user makes of them is
 * sent along with the candidate itself. The callout reads the current form values, so it tells
 * what the chosen scope leads to before anything is sent.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { CheckboxField, RadioField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import type { FieldScope } from "@/workspace/field-records";
import type { CustomFieldCandidate } from "@/workspace/field-values";
import { useFieldValues } from "@/workspace/useFieldValues";
import { useWorkspace } from "@/workspace/useWorkspace";
import { readableKey } from "./field-formats";

/**
 * Each entry is both the value that is sent and the last part of a key under
 * `importedDetails.groups`, so a new one needs a translation there.
 */
const SECTIONS = ["performance", "finance", "travel", "technical", "hospitality", "catering", "additional", "other"];

interface PromoteFieldDialogProps {
  field: CustomFieldCandidate;
  onClose: () => void;
}

/**
 * These names are also the `name` of the inputs and are spread into the call of
 * `promoteCustomField`, so renaming one means changing all three places.
 */
interface NewField {
  label: string;
  section: string;
  isPii: boolean;
  scope: FieldScope;
}

/** Makes a field of a line that Orin found, so that she looks for it everywhere. */
export function PromoteFieldDialog({ field, onClose }: PromoteFieldDialogProps) {
  const { t } = useTranslation("eventManagement");
  const { promoteCustomField } = useFieldValues();
  const { participant } = useWorkspace();
  const { inSentence } = useFormat();
  // Both forms pass through `inSentence` because they are filled into running text. Each text that
  // depends on the scope is given the pair and can use either.
  const noun = {
    entity: inSentence(participant.singular),
    entities: inSentence(participant.plural),
  };
  return (
    <FormDialog<NewField>
      title={t("fields.promoteTitle")}
      submitLabel={t("fields.alwaysCollect")}
      initialValues={{ label: readableKey(field.key), section: field.section, isPii: false, scope: "brand" }}
      onSubmit={async (values) => {
        // The notice waits for this call, and a rejection skips it and passes on to `FormDialog`.
        // `values` has no `sourceField`, so the spread can't replace the candidate.
        await promoteCustomField({ sourceField: field, ...values });
        notifySuccess(t("fields.promoted", { label: values.label }));
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField name="label" label={t("fields.label")} required isFirst />
          <SelectField
            name="section"
            label={t("fields.section")}
            options={SECTIONS.map((value) => ({ value, label: t(`importedDetails.groups.${value}`) }))}
          />
          <CheckboxField name="isPii" label={t("fields.isPii")} />
          <RadioField<FieldScope>
            name="scope"
            label={t("fields.scope.title")}
            options={(["brand", "event"] as const).map((value) => ({
              value,
              label: t(`fields.scope.${value}.title`, noun),
              description: t(`fields.scope.${value}.description`, noun),
            }))}
          />
          <Callout iconName="tick-circle">
            <strong>{t("fields.scope.nextTitle")}</strong>
            <span>{t(`fields.scope.${values.scope}.next`, noun)}</span>
            <span>{t("fields.scope.nextNote")}</span>
          </Callout>
        </>
      )}
    </FormDialog>
  );
}
