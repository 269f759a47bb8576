/*
 * Adds or edits an approval rule in a dialog: the conditions under which it applies, and the steps
 * of people who have to agree. `formOf` supplies what the form starts with and how it is saved.
 * The fields reach their values by name, such as `steps` or a condition's key, so these names must
 * match those of the rule. Two queries bring the choices for conditions and people, and the dialog
 * renders without waiting for them.
 */
import { useQuery } from "@tanstack/react-query";
import { FormDialog } from "@/kernel/form/FormDialog";
import { toldApart } from "@/kernel/pickers/told-apart";
import { notifySuccess } from "@/kernel/store/notices";
import { Field, FieldRow } from "@/kit/form/Field";
import { MultiSelectField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Select } from "@/kit/select/Select";
import { sentences } from "@/kit/values/sentences";
import { eventTeamQuery } from "../presence";
import { RecordPeople } from "../RecordPeople";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { approvalRules, CONDITIONS, conditionOptions, conditions, conditionsQuery } from "./approvals";
import type { ApprovalRule, Approver } from "./approvals";
import { useApprovalLabels } from "./useApprovalLabels";

interface RuleFormProps {
  /** None for a new one. */
  rule?: ApprovalRule;
  onClose: () => void;
}

/**
 * Serves both as the first step of a new rule and as the row that "add" inserts, so it must not be
 * changed in place.
 */
const NEW_STEP = { label: "", approvers: [] };

export function RuleForm({ rule, onClose }: RuleFormProps) {
  const { t } = useApprovalLabels();
  const { eventId } = useWorkspace();
  const { data } = useQuery(conditionsQuery(eventId));
  const rules = useCollection(approvalRules);
  // A new rule starts with one empty step and is placed behind the existing ones: with three rules
  // in the list, its `place` is 3.
  const form = rules.formOf(rule, { steps: [NEW_STEP], place: rules.rows.length });
  return (
    <FormDialog
      {...form}
      size="lg"
      title={t(rule ? "editor.editTitle" : "editor.addTitle")}
      onSubmit={async (values, submission) => {
        // This handler replaces the one spread from `form`, so it has to call that itself. It is
        // awaited so that a save that rejects never reaches the success notice.
        await form.onSubmit(values, submission);
        notifySuccess(t("toasts.ruleSaved"));
      }}
      onClose={onClose}
    >
      <SectionHeader title={t("editor.when")} subtitle={t("editor.whenHint")} />
      <FieldRow>
        {conditions.map((condition) => (
          <MultiSelectField
            key={condition}
            name={condition}
            label={t(CONDITIONS[condition].label)}
            placeholder={t("editor.any")}
            options={conditionOptions(condition, data)}
          />
        ))}
      </FieldRow>
      <SectionHeader
        title={t("editor.approvers")}
        subtitle={sentences(t("editor.approversHint"), rule && t("editor.waitingStay"))}
      />
      <RowsField name="steps" newRow={NEW_STEP} min={1} addLabel={t("editor.addStep")}>
        {(at) => (
          <>
            <ApproversField name={`${at}.approvers`} />
            <TextField name={`${at}.label`} label={t("editor.stepLabel")} placeholder={t("editor.stepExample")} />
          </>
        )}
      </RowsField>
      {rule && <RecordPeople kind="approval_rule" id={rule.id} label={t("rules.one")} version={rule.version} />}
    </FormDialog>
  );
}

/**
 * Picks the people of one step. The form holds `customerId` and `name` for each, while `Select`
 * works with options, so values are turned into options for display and back on a change.
 */
function ApproversField({ name }: { name: string }) {
  const { t } = useApprovalLabels();
  // Each step runs this query, but TanStack Query shares the result among those with the same key.
  const { data } = useQuery(eventTeamQuery(useWorkspace().eventId));
  // Makes an option from a team member or from an approver already in the rule. Saving reads
  // `person` and not `label`, so a label that `toldApart` has changed doesn't end up as the name.
  const optionOf = ({ customerId, name: person, email }: Approver & { email?: string }) => ({
    value: customerId,
    label: person,
    email,
    // The rule keeps it as it is.
    person,
  });
  // Holds the team only, and is empty until that has loaded. An approver who isn't found here gets
  // an option made from the rule's own entry, so somebody who has left the team stays selected and
  // isn't lost when others are added.
  const options = toldApart((data?.members ?? []).map(optionOf));
  return (
    <Field<Approver[]> name={name} label={t("editor.people")} required={t("editor.approversRequired")}>
      {({ id, value, set, leave }) => (
        <Select
          id={id}
          isMulti
          options={options}
          value={value.map(
            (approver) => options.find((each) => each.value === approver.customerId) ?? optionOf(approver),
          )}
          onChange={(chosen) => set(chosen.map((option) => ({ customerId: option.value, name: option.person })))}
          onBlur={leave}
        />
      )}
    </Field>
  );
}
