/*
 * Adds a new risk or edits an existing one, depending on whether `risk` is given. The starting
 * values and the saving come from the collection's `formOf`, and this component wraps the submit
 * to tell the user when it has worked. The fields work on the form's live values, so the score
 * shown beside the ratings changes before anything is saved.
 */
import { useQuery } from "@tanstack/react-query";
import { useId } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Textarea } from "@/kit/inputs/Textarea";
import { eventTeamQuery } from "@/workspace/presence";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { IncidentCategoryField } from "../incidents/IncidentCategoryField";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { risks as riskList, type Risk } from "./risks";
import { RiskScore } from "./RiskScore";

/**
 * Both scales run from 1 to 5, and each number needs a text under `risks.likelihood` and
 * `risks.impact`.
 */
const RATINGS = [1, 2, 3, 4, 5];

interface RiskFormProps {
  /** None for a new one. */
  risk?: Risk;
  onClose: () => void;
}

export function RiskForm({ risk, onClose }: RiskFormProps) {
  const { t } = useStaffingLabels();
  const { eventId } = useWorkspace();
  // Ties the owner input to its `datalist`. A generated id stays unique even if two of these forms
  // are on the page.
  const teamListId = useId();
  // Empty until the team has loaded, which only means no suggestions: the owner is a plain text
  // field, so a name from outside the team can be typed at any time.
  const team = useQuery(eventTeamQuery(eventId)).data?.members ?? [];
  const form = useCollection(riskList).formOf(risk);
  // Puts the number before its wording, so that 3 reads "3 · " and then the text of that scale.
  // The value stays a number, as `RiskScore` needs it.
  const ratings = (scale: "likelihood" | "impact") =>
    RATINGS.map((value) => ({ value, label: `${value} · ${t(`risks.${scale}.${value}`)}` }));

  // The mitigations are edited as one text with a line for each. Typing "Salt", a blank line and
  // "Shovels" holds three entries, the middle one empty, so that a new line doesn't vanish while
  // it is being typed. An emptied box is set to an empty list by hand, because splitting an empty
  // string would give one blank entry.
  return (
    <FormDialog
      {...form}
      size="lg"
      title={t(risk ? "risks.form.editTitle" : "risks.form.addTitle")}
      submitLabel={risk ? undefined : t("risks.form.add")}
      onSubmit={async (values, submission) => {
        // Awaited first, so a save that throws never reaches the notice below. This handler stands
        // after the spread of `form` and so takes the place of the one in it, which is why it has
        // to call that one.
        await form.onSubmit(values, submission);
        notifySuccess(t(risk ? "risks.toasts.saved" : "risks.toasts.added"));
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField
            name="title"
            label={t("risks.form.name")}
            placeholder={t("risks.form.namePlaceholder")}
            required={t("risks.form.nameRequired")}
            isFirst
          />
          <TextAreaField name="description" label={t("risks.form.description")} />
          <FieldRow>
            <SelectField
              name="likelihood"
              label={t("risks.form.likelihood")}
              options={ratings("likelihood")}
              required
            />
            <SelectField name="impact" label={t("risks.form.impact")} options={ratings("impact")} required />
          </FieldRow>
          <div className="tw:flex tw:items-center tw:gap-2">
            {t("risks.form.score")}
            <RiskScore risk={values} />
          </div>
          <Field<string[]> name="mitigations" label={t("risks.form.mitigations")}>
            {({ id, value, set, leave }) => (
              <Textarea
                id={id}
                autoResize
                placeholder={t("risks.form.mitigationsPlaceholder")}
                value={(value ?? []).join("\n")}
                onChange={({ target }) => set(target.value ? target.value.split("\n") : [])}
                onBlur={leave}
              />
            )}
          </Field>
          <FieldRow>
            <TextField name="ownerName" label={t("risks.form.owner")} list={teamListId} />
            <DateField name="reviewDate" label={t("risks.form.reviewDate")} />
          </FieldRow>
          <IncidentCategoryField />
          <datalist id={teamListId}>
            {team.map(({ customerId, name }) => (
              <option key={customerId}>{name}</option>
            ))}
          </datalist>
          {risk && <RecordPeople namesOwner kind="risk" id={risk.id} label={risk.title} version={risk.version} />}
        </>
      )}
    </FormDialog>
  );
}
