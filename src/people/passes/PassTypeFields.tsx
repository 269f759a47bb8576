/*
 * Lays out the inputs for a pass type and warns when a change to them would put printed badges out
 * of date. The inputs are bound by name to the form around them, from which `useForm` also reads
 * the values as they stand, so this has to be rendered inside a form. The saved type and those
 * values go through the same `printedOf`, and ReprintNote compares the two lists.
 */
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, TimeField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { TicketPicker } from "@/tickets/TicketPicker";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { PassType } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { AccessFields } from "./access-fields";
import { useIssuedPasses } from "./pass-setup";
import { ReprintNote } from "./ReprintNote";

/**
 * Ticket type and times are left out, so changing them brings up no note. Zones and days are
 * sorted, as the order of ticking is no change: [2, 1] and [1, 2] come out alike. `toSorted`
 * copies, which leaves the form's own arrays as they are.
 */
const printedOf = ({ name, access }: PassType) => [
  name,
  access.zone_ids.toSorted(),
  access.valid_dates.toSorted(),
  access.meals_per_day,
  access.includes_parking,
  access.prints_photo,
];

/** What the holders of a pass type may do. */
export function PassTypeFields({ type }: { type?: PassType }) {
  const { t } = usePassesLabels();
  const { values } = useForm<PassType>();
  // For a new type there is nothing to compare with, so the note below also asks for `type`.
  const isIssued = useIssuedPasses().some(({ credentialId }) => credentialId === type?.credentialId);
  const { eventId } = useWorkspace();
  return (
    <>
      <TextField name="name" label={t("fields.name")} required isFirst />
      <AccessFields />
      <Field<number | null> name="access.ticket_type_id" label={t("fields.ticketType")}>
        {({ id, value, set }) => (
          <TicketPicker
            isClearable
            id={id}
            eventId={eventId}
            value={value ? String(value) : ""}
            onChange={(typeId) => set(typeId ? Number(typeId) : null)}
          />
        )}
      </Field>
      <FieldRow>
        <TimeField name="access.valid_from_time" label={t("setup.validFrom")} />
        <TimeField name="access.valid_until_time" after="access.valid_from_time" label={t("setup.validUntil")} />
      </FieldRow>
      <NumberField name="access.meals_per_day" label={t("setup.mealsPerDay")} />
      <ToggleField name="access.includes_parking" label={t("setup.includesParking")} />
      <ToggleField name="access.prints_photo" label={t("setup.printsPhoto")} />
      {type && isIssued && <ReprintNote saved={printedOf(type)} now={printedOf(values)} />}
    </>
  );
}
