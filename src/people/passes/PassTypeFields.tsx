import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, TimeField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { TicketPicker } from "@/tickets/TicketPicker";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";
import { AccessFields } from "./access-fields";

/** What the holders of a pass type may do. */
export function PassTypeFields() {
  const { t } = usePassesLabels();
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
    </>
  );
}
