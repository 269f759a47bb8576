/*
 * One dialog serves both for reporting an incident and for editing one; the presence of the
 * incident prop decides which. The collection's formOf supplies the starting values and the
 * saving, and this component adds the fields, the refresh of the open incidents and the message
 * afterwards. The viewer's role decides whether the people involved are part of the form at all.
 */
import { useState } from "react";
import { refresh } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { toFieldTime } from "@/kernel/format/dates";
import { notifySuccess } from "@/kernel/store/notices";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { IncidentCategoryField } from "./IncidentCategoryField";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { incidents, openIncidentsQuery, SEVERITIES, type Incident } from "./incidents";

interface IncidentFormProps {
  /** None to report a new one. */
  incident?: Incident;
  onClose: () => void;
}

/** Reports an incident, or changes what is known of it. */
export function IncidentForm({ incident, onClose }: IncidentFormProps) {
  const { t } = useStaffingLabels();
  const { eventId, permissions } = useWorkspace();
  // The event's owners and admins.
  const canViewSensitive = permissions.role === "admin";
  // Read once, when the form mounts. Calling toFieldTime on each render would move the default
  // time while someone is still filling in the form.
  const [openedAt] = useState(() => toFieldTime(new Date()));
  // The key peopleInvolved is left out for anyone but an admin, not set to an empty string. The
  // collection's toBody sends people_involved only when the value is defined, so another person's
  // edit cannot blank a text they were never shown.
  const form = useCollection(incidents).formOf(incident, {
    occurredAt: openedAt,
    // A default would pass for the reporter's own word, and leave those unalerted whom they wait for.
    severity: undefined,
    ...(canViewSensitive && { peopleInvolved: "" }),
  });

  return (
    <FormDialog
      {...form}
      size="lg"
      title={t(incident ? "incidents.form.editTitle" : "incidents.form.reportTitle")}
      submitLabel={incident ? undefined : t("incidents.form.report")}
      onSubmit={async (values, submission) => {
        // If saving throws, nothing below runs, so no success message appears. The severity is
        // taken from the saved record, not from the typed values.
        const { severity } = await form.onSubmit(values, submission);
        // Not awaited, so the message does not wait for the open incidents to be read again.
        void refresh({ queryKey: openIncidentsQuery(eventId).queryKey });
        // A new "critical" report gets the message about alerts and a new "medium" one the plain
        // message. Changing an existing incident to "critical" still says "saved".
        const isAlerted = !incident && (severity === "high" || severity === "critical");
        notifySuccess(t(`incidents.toasts.${incident ? "saved" : isAlerted ? "reportedAlerted" : "reported"}`));
      }}
      onClose={onClose}
    >
      <TextAreaField
        name="summary"
        label={t("incidents.form.what")}
        required={t("incidents.form.whatRequired")}
        isFirst={!incident}
      />
      <Field<Incident["severity"]>
        name="severity"
        label={t("incidents.form.howSerious")}
        hint={incident ? undefined : t("incidents.form.whoIsAlerted")}
        required={!incident}
      >
        {({ value, set }) => (
          <SegmentedSwitch
            isFullWidth
            ariaLabel={t("incidents.form.howSerious")}
            options={SEVERITIES.map((each) => ({ value: each, label: t(`severities.${each}`) }))}
            value={value}
            onChange={set}
          />
        )}
      </Field>
      <FieldRow>
        <TextField name="location" label={t("incidents.form.where")} />
        <DateField isPast name="occurredAt" label={t("incidents.form.when")} withTime />
      </FieldRow>
      <FieldRow>
        <IncidentCategoryField />
        <TextField name="assignedToName" label={t("incidents.form.handledBy")} />
      </FieldRow>
      <ToggleField name="isSensitive" label={t("incidents.form.sensitive")} hint={t("incidents.form.sensitiveHelp")} />
      {canViewSensitive && <TextAreaField name="peopleInvolved" label={t("incidents.form.people")} />}
      {incident && (
        <RecordPeople namesOwner kind="incident" id={incident.id} label={incident.summary} version={incident.version} />
      )}
    </FormDialog>
  );
}
