/*
 * Adds a volunteer or edits an existing one in a form dialog. The collection supplies the form's
 * starting values and its wiring, while the opened record is kept beside them to compare with what
 * is typed. From that comparison come the hints on email and status, which warn without blocking
 * the submit.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { sentences } from "@/kit/values/sentences";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { VOLUNTEER_STATUSES, volunteers, type Volunteer } from "../volunteers";
import { ACCEPTED, hasLeft, isAccepted, maySetAnyStatus } from "./volunteer-steps";

/**
 * Each value is both what the field stores and the last part of its label's key under
 * roster.compensations, so a new value needs a label there too.
 */
const COMPENSATIONS = ["experience_only", "free_ticket", "meals", "expenses", "paid"];

interface VolunteerFormProps {
  /** None for somebody new. */
  volunteer?: Volunteer;
  onClose: () => void;
}

export function VolunteerForm({ volunteer: opened, onClose }: VolunteerFormProps) {
  const { t } = useVolunteeringLabels();
  // Whom the team adds itself has been accepted.
  const form = useCollection(volunteers).formOf(opened, { status: "confirmed" });
  // The starting values, not the typed ones: the label given to RecordPeople doesn't follow the
  // name field while somebody types.
  const volunteer = form.initialValues;
  // Judged by the opened record and not by the starting values, because somebody new starts as
  // "confirmed" and would have no earlier place to lose.
  const wasAccepted = !!opened && isAccepted(opened);
  // useWorkspace is a hook and must run on each render, so it stands before the || and not after
  // it. Without all statuses, an accepted volunteer can only be moved among the ACCEPTED ones, and
  // for anybody else the status field is left out.
  const hasAllStatuses = maySetAnyStatus(useWorkspace()) || !opened;
  // Speaks up only when an accepted volunteer had an address and it now differs. If the name
  // differs as well, the entry is taken for another person; if only the address changed, the hint
  // is about the old link.
  const hintFor = ({ fullName, email }: Volunteer) => {
    if (!wasAccepted || !opened.email || email === opened.email) return undefined;
    const isOther = fullName !== opened.fullName;
    return isOther ? t("eventManagement:crew.somebodyElse") : t("roster.oldLink");
  };
  // Compares the status on opening with the one chosen now. Going from accepted to not accepted
  // warns of the lost place; going from having left back to accepted asks for a check of what was
  // returned. Other moves, and somebody new, get no hint.
  const hintForStatus = (values: Volunteer) => {
    if (wasAccepted && !isAccepted(values))
      return sentences(t("decide.losesPlace", { count: 1 }), t("decide.tellThem"));
    return opened && hasLeft(opened) && isAccepted(values) ? t("decide.checkReturned") : undefined;
  };
  return (
    <FormDialog {...form} title={t(opened ? "roster.edit" : "roster.add")} onClose={onClose}>
      {({ values }) => (
        <>
          <FieldRow>
            <TextField name="fullName" label={t("apply.fullName")} required isFirst={!opened} />
            <TextField name="role" label={t("roster.role")} />
          </FieldRow>
          <FieldRow>
            <TextField name="email" type="email" label={t("apply.email")} hint={hintFor(values)} />
            <PhoneField name="phone" label={t("apply.phone")} autoComplete="section-own tel" />
          </FieldRow>
          <FieldRow>
            {(hasAllStatuses || wasAccepted) && (
              <SelectField
                name="status"
                label={t("columns.status")}
                hint={hintForStatus(values)}
                options={(hasAllStatuses ? VOLUNTEER_STATUSES : ACCEPTED).map((value) => ({
                  value,
                  label: t(`status.${value}`),
                }))}
              />
            )}
            <SelectField
              name="compensationKind"
              label={t("roster.compensation")}
              options={COMPENSATIONS.map((value) => ({ value, label: t(`roster.compensations.${value}`) }))}
            />
          </FieldRow>
          <FieldRow>
            <TextField name="tshirtSize" label={t("detail.tshirt")} />
            <TextAreaField name="dietaryRestrictions" label={t("detail.dietary")} rows={1} />
          </FieldRow>
          <FieldRow>
            <TextField name="emergencyContactName" label={t("apply.emergencyName")} />
            <PhoneField
              name="emergencyContactPhone"
              label={t("apply.emergencyPhone")}
              autoComplete="section-emergency tel"
            />
          </FieldRow>
          <RecordPeople
            kind="volunteer"
            id={volunteer.id}
            label={volunteer.fullName || t("title")}
            version={volunteer.version}
          />
        </>
      )}
    </FormDialog>
  );
}
