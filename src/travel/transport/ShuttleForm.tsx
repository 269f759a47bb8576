/*
 * Edits a shuttle route in a dialog, or makes a new one if no route is given. Whether there is a
 * route decides the title, the button and the starting values, and on saving also whether onSave
 * gets a row to change. The blank start and any copy handed to the form go through the same
 * ShuttleRoute parser, so the fields find the same shape either way.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { parse } from "@/kernel/api/record";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField, TextAreaField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { ShuttleRoute, type Driver } from "./ground-day";
import type { GroundTransport } from "./useGroundTransport";

interface ShuttleFormProps {
  /** None for a new one. */
  route?: ShuttleRoute;
  /**
   * A new shuttle has this as both its first and its last day, so it covers a single day unless
   * that is changed.
   */
  day: string;
  drivers: Driver[];
  onSave: GroundTransport["saveShuttle"];
  onClose: () => void;
}

/**
 * Only for a new shuttle. They are spread after the parsed blank record, so they replace whatever
 * it holds for these fields.
 */
const USUAL = { firstAt: "08:00", lastAt: "20:00", everyMinutes: 30 };

/** A shuttle that goes to and fro between two places. */
export function ShuttleForm({ route, day, drivers, onSave, onClose }: ShuttleFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.form" });
  // Its driver may have left the list.
  const names = [...new Set([...drivers.map(({ name }) => name), route?.driverName ?? []].flat())];
  // The Set lists a driver once: drivers A and B with route driver B give A and B, with route
  // driver C all three. The day check compares text, so it relies on days written year first with
  // padded figures; equal days pass.
  return (
    <FormDialog<ShuttleRoute>
      title={t(route ? "editShuttle" : "addShuttle")}
      submitLabel={route ? undefined : t("addShuttle")}
      initialValues={route ?? { ...parse(ShuttleRoute, { id: "new" }), ...USUAL, firstDay: day, lastDay: day }}
      valuesOf={(copy) => parse(ShuttleRoute, copy)}
      validate={({ firstDay, lastDay }) => ({ lastDay: lastDay < firstDay && t("dayOrder") })}
      onSubmit={async ({ id: _, version, ...values }) => {
        // The id stays out of the values, so the made-up "new" isn't sent among them. For an
        // existing route the row takes the form's version instead of the one in the prop.
        await onSave({ row: route && { ...route, version }, values });
      }}
      onClose={onClose}
    >
      <TextField isFirst name="name" label={t("name")} placeholder={t("namePlaceholder")} required />
      <FieldRow>
        <TextField name="fromPlace" label={t("from")} required />
        <TextField name="toPlace" label={t("to")} required />
        <DateField name="firstDay" label={t("firstDay")} required />
        <DateField name="lastDay" label={t("lastDay")} required />
        <TimeField name="firstAt" label={t("firstRun")} required />
        <TimeField name="lastAt" after="firstAt" label={t("lastRun")} required />
        <NumberField name="everyMinutes" label={t("every")} min={5} max={720} required />
        <NumberField name="capacity" label={t("capacity")} min={1} />
      </FieldRow>
      <SelectField
        isClearable
        name="driverName"
        label={t("driver")}
        options={names.map((name) => ({ value: name, label: name }))}
      />
      <TextAreaField name="notes" label={t("notes")} />
    </FormDialog>
  );
}
