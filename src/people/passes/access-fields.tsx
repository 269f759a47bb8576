/*
 * Offers the event's zones and days as checkboxes, for a pass type and for a single pass. Both
 * take their options from `useAccessOptions`, so they show the same choices. A type's fields hold
 * plain lists. Those of a pass hold null as long as it follows its type, and a switch turns that
 * null into a list of its own and back.
 */
import { Field } from "@/kit/form/Field";
import { FormControl } from "@/kit/form/FormControl";
import { StatusDot } from "@/kit/badges/StatusDot";
import { CheckboxGroup } from "@/kit/inputs/CheckboxGroup";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { usePassesLabels } from "../usePassesLabels";
import { zoneColour } from "../zone-colours";
import { usePassSetup } from "./pass-setup";

function useAccessOptions() {
  const { dayLabel } = usePassesLabels();
  const { zones, days } = usePassSetup();
  // Zones have text ids, while the fields hold numbers. Without `Number` a saved 7 would not match
  // the option "7", and its box would stay empty.
  const zoneOptions = zones.map(({ id, name, colour }) => ({
    value: Number(id),
    label: (
      <span className="tw:inline-flex tw:items-center tw:gap-1.5">
        <StatusDot color={zoneColour(colour)} /> {name}
      </span>
    ),
  }));
  // Days are kept as the values they came as, and just their labels are worded.
  return { zoneOptions, dayOptions: days.map((value) => ({ value, label: dayLabel(value) })) };
}

/** The zones and days that a type opens. */
export function AccessFields() {
  const { t } = usePassesLabels();
  const { zoneOptions, dayOptions } = useAccessOptions();
  return (
    <>
      <Field<number[]>
        name="access.zone_ids"
        label={t("fields.zones")}
        hint={!zoneOptions.length && t("setup.noZones")}
      >
        {({ value, set }) => (
          <CheckboxGroup isInline label={t("fields.zones")} options={zoneOptions} value={value ?? []} onChange={set} />
        )}
      </Field>
      <Field<string[]> name="access.valid_dates" label={t("fields.days")} hint={t("fields.daysHint")}>
        {({ value, set }) => (
          <CheckboxGroup isInline label={t("fields.days")} options={dayOptions} value={value ?? []} onChange={set} />
        )}
      </Field>
    </>
  );
}

interface OwnAccessFieldsProps {
  /** What the pass's type opens, with which a choice of one's own starts. */
  ofType: { zoneIds: number[]; validDates: string[] };
}

/** The zones and days of one pass, where they differ from those of its type. */
export function OwnAccessFields({ ofType }: OwnAccessFieldsProps) {
  const { t } = usePassesLabels();
  const { zoneOptions, dayOptions } = useAccessOptions();
  // Null and an empty list differ. Unticking every zone leaves [], which still counts as a choice,
  // so the switch stays on and `zonesOf` finds no zones for the pass. Switching off sets null,
  // which brings the type's zones back, and the pass's own choice is lost. Days work the same way,
  // but their switch is there even when the event has none to offer.
  return (
    <>
      {zoneOptions.length > 0 && (
        <Field<number[] | null> name="zoneIds">
          {({ value, set }) => (
            <div className="tw:flex tw:flex-col tw:gap-3">
              <SwitchField
                label={t("fields.ownZones")}
                checked={!!value}
                onChange={(_, isOwn) => set(isOwn ? ofType.zoneIds : null)}
              />
              {value && (
                <CheckboxGroup isInline label={t("fields.zones")} options={zoneOptions} value={value} onChange={set} />
              )}
            </div>
          )}
        </Field>
      )}
      <Field<string[] | null> name="validDates">
        {({ value, set }) => (
          <div className="tw:flex tw:flex-col tw:gap-3">
            <SwitchField
              label={t("fields.ownDays")}
              checked={!!value}
              onChange={(_, isOwn) => set(isOwn ? ofType.validDates : null)}
            />
            {value && (
              <FormControl hint={t("fields.daysHint")}>
                <CheckboxGroup isInline label={t("fields.days")} options={dayOptions} value={value} onChange={set} />
              </FormControl>
            )}
          </div>
        )}
      </Field>
    </>
  );
}
