/*
 * Edits one property in a dialog, or takes in a new one. Stored fields become form values on
 * opening, with empty texts for what is missing, and on submit they are turned back into the API's
 * snake_case body with null for what was left empty. The cancellation policy takes a road of its
 * own: policyDraft spreads it into the form's flat values and policyBody gathers it up again. Its
 * detailed fields are a separate component, which reads the draft from the form around it.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, RadioField, SelectField, TextAreaField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { PROPERTY_TYPES, type Property } from "./accommodation";
import { isInOrder, policyBody, policyDraft, type PolicyDraft } from "./cancellation-policy";
import { usePolicyWords } from "./usePolicyWords";
import type { useInventoryActions } from "./useInventoryActions";

interface PropertyFormProps {
  /** None for a new one. */
  property?: Property;
  /**
   * Takes its type from the hook, so a change to what save expects shows up here at compile time.
   */
  onSave: ReturnType<typeof useInventoryActions>["save"];
  onClose: () => void;
}

/**
 * Whether property is given decides the title, the place of the draft and the row passed to
 * onSave; for a new property both place and row are undefined. The version is kept among the
 * form's values and taken out again on submit, so it goes along with the row and stays out of the
 * body. Texts are trimmed first, so an address of mere spaces is sent as null.
 */
export function PropertyForm({ property, onSave, onClose }: PropertyFormProps) {
  const { t } = useTranslation("accommodation", { keyPrefix: "propertyForm" });
  // A second translator is needed because the first one's prefix would look for the names of the
  // types among the form's own texts.
  const { t: tType } = useTranslation("accommodation", { keyPrefix: "propertyTypes" });
  return (
    <FormDialog
      title={t(property ? "editTitle" : "createTitle")}
      draftPlace={property && `property/${property.id}`}
      initialValues={{
        name: property?.name ?? "",
        propertyType: property?.propertyType ?? "hotel",
        address: property?.address ?? "",
        description: property?.description ?? "",
        checkInTime: property?.checkInTime ?? "",
        checkOutTime: property?.checkOutTime ?? "",
        houseRules: property?.houseRules ?? "",
        ...policyDraft(property?.cancellationPolicy),
        version: property?.version ?? 0,
      }}
      undivided={[["policy", "freeCancelDays", "partialRefundPct", "partialRefundDays"]]}
      onSubmit={({ version, ...values }) =>
        onSave({
          row: property && { id: property.id, version },
          body: {
            name: values.name.trim(),
            property_type: values.propertyType,
            address: values.address.trim() || null,
            description: values.description.trim() || null,
            check_in_time: values.checkInTime || null,
            check_out_time: values.checkOutTime || null,
            house_rules: values.houseRules.trim() || null,
            cancellation_policy: policyBody(values),
          },
        })
      }
      onClose={onClose}
    >
      <TextField
        name="name"
        label={t("name")}
        placeholder={t("namePlaceholder")}
        required={t("nameRequired")}
        isFirst
      />
      <SelectField
        name="propertyType"
        label={t("type")}
        options={PROPERTY_TYPES.map((value) => ({ value, label: tType(value) }))}
        required
      />
      <DisclosurePanel title={t("moreDetails")}>
        <div className="tw:flex tw:flex-col tw:gap-4">
          <TextField name="address" label={t("address")} placeholder={t("addressPlaceholder")} />
          <TextAreaField name="description" label={t("description")} placeholder={t("descriptionPlaceholder")} />
          <FieldRow>
            <TimeField name="checkInTime" label={t("checkInTime")} placeholder={t("timePlaceholder")} />
            <TimeField name="checkOutTime" label={t("checkOutTime")} placeholder={t("timePlaceholder")} />
          </FieldRow>
          <TextAreaField name="houseRules" label={t("houseRules")} placeholder={t("houseRulesPlaceholder")} />
          <RadioField
            name="policy"
            label={t("policy.title")}
            options={[
              { value: "always", label: t("policy.alwaysRefundable") },
              { value: "custom", label: t("policy.custom") },
            ]}
          />
          <CustomPolicy />
        </div>
      </DisclosurePanel>
    </FormDialog>
  );
}

/** Until when, and how much, a guest who cancels gets back. */
function CustomPolicy() {
  const { t } = useTranslation("accommodation", { keyPrefix: "propertyForm.policy" });
  // Reads the live values of the surrounding form, so it has to be rendered inside the FormDialog.
  const { values } = useForm<PolicyDraft>();
  const wordsOf = usePolicyWords();
  // Has to come after the hooks, since React needs them called in the same order on each render,
  // also when the choice of policy changes.
  if (values.policy !== "custom") return null;
  // The fields depend on one another. A share of 100 percent is accepted and 101 is not. The days
  // for a partial refund become required once a share other than 0 is entered: with 50 percent and
  // no days the field complains, with no share it may stay empty. Its check ignores the field's
  // own value and looks at the whole draft, as the order concerns several fields. The policy is
  // put into words below when that order holds.
  return (
    <>
      <NumberField
        name="freeCancelDays"
        label={t("freeCancelDays")}
        unreadable={t("daysInvalid")}
        required={t("daysInvalid")}
      />
      <NumberField
        name="partialRefundPct"
        label={t("partialRefundPct")}
        unreadable={t("pctInvalid")}
        check={(percent) => percent > 100 && t("pctInvalid")}
      />
      <NumberField
        name="partialRefundDays"
        label={t("partialRefundDays")}
        unreadable={t("daysInvalid")}
        required={!!values.partialRefundPct && t("daysInvalid")}
        check={() => !isInOrder(values) && t("orderInvalid")}
      />
      {isInOrder(values) && <p className="tw:text-ink-soft">{wordsOf(values)}</p>}
    </>
  );
}
