/*
 * Edits the plan of one pickup in a form dialog and lets a plan with warnings through on a second
 * try. The form starts from the pickup, and save sends the changes without leave to ignore
 * warnings. If they come back as a refusal, the dialog keeps them together with the exact plan
 * they belong to, shows them and relabels the submit button. Submitting that same plan again
 * allows the warnings, while a plan that was changed since is checked afresh.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { conflictCopyOf, failureCode } from "@/kernel/api/failures";
import { list, parse, record } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField } from "@/kit/form/fields";
import type { SelectOption } from "@/kit/select/select-options";
import { Callout } from "@/kit/status/Callout";
import { Pickup, PlanWarning, type GroundDay } from "./ground-day";
import { pickupChanges, planOf, type PlanForm } from "./plan";
import type { GroundTransport } from "./useGroundTransport";
import { usePlanWords } from "./usePlanWords";

/**
 * The only part of the refusal's body that is read here.
 */
const Refused = record({ warnings: list(PlanWarning) });

interface PlanPickupDialogProps {
  pickup: Pickup;
  day: GroundDay;
  /**
   * Has to reject for a plan that wasn't saved, with the code plan_warnings if warnings are the
   * reason; when it resolves, save takes the plan as stored.
   */
  onSave: GroundTransport["planPickup"];
  onClose: () => void;
}

/** Who drives a pickup, in what, and when. A plan that doesn't fit can be saved all the same. */
export function PlanPickupDialog({ pickup, day, onSave, onClose }: PlanPickupDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics.errors" });
  // Plan and warnings are set in one go, so that warnings can't show beside a plan they weren't
  // given for.
  const [refused, setRefused] = useState<{ plan: string; warnings: PlanWarning[] }>();
  const { drivers, vehicles } = day.planner;
  // The select fields add the driver and vehicle of this starting plan, not of the current values,
  // so the original choice stays on offer after another one was picked. The pickup time may be
  // left empty only if it was empty at the start and there is an arrival time to go by.
  const start = planOf(pickup);
  /** Also who drives so far, when they were typed by hand or have left the team. */
  const withChosen = (options: SelectOption[], value: string, label: string | null) =>
    value && label && !options.some((each) => each.value === value) ? [...options, { value, label }] : options;
  // Compares the whole form as text, so changing one field is enough to end the match, and the
  // callout and the "save anyway" label go with it.
  const isRefused = (form: PlanForm) => refused?.plan === JSON.stringify(form);

  async function save(form: PlanForm, { saved, keepEditing }: { saved: PlanForm; keepEditing: () => void }) {
    // The version comes from the form and not from the prop, because valuesOf can build the form's
    // values from another copy of the pickup.
    const planned = { ...pickup, version: form.version };
    // True only for the very plan that was refused last. The first save sends false; pressing
    // again with nothing changed sends true; changing the drive time from 30 to 40 in between
    // makes it false again.
    const allowWarnings = isRefused(form);
    try {
      await onSave({ pickup: planned, changes: pickupChanges(form, saved, pickup), allowWarnings });
    } catch (failure) {
      // Other failures go on to the dialog, which awaits no special treatment of them here.
      if (failureCode(failure) !== "plan_warnings") throw failure;
      claimFailure(failure);
      setRefused({ plan: JSON.stringify(form), warnings: parse(Refused, conflictCopyOf(failure)).warnings });
      // On this path save returns without throwing, so this call is what sets a refused plan apart
      // from a saved one.
      keepEditing();
    }
  }

  return (
    <FormDialog<PlanForm>
      size="sm"
      title={t("planner.planTitle", { name: pickup.travellerName })}
      draftName={false}
      initialValues={start}
      valuesOf={(copy) => planOf(parse(Pickup, copy))}
      submitLabel={(form) => (isRefused(form) ? t("planner.saveAnyway") : undefined)}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          {pickup.notes && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{pickup.notes}</p>}
          <SelectField
            name="driver"
            label={t("driver")}
            options={withChosen(
              [
                { value: "", label: t("noDriver") },
                ...drivers.filter(({ onTeam }) => onTeam).map(({ id, name }) => ({ value: id, label: name })),
              ],
              start.driver,
              pickup.driverName,
            )}
            onChange={(chosen) => {
              const usual = drivers.find(({ id }) => id === chosen)?.vehicleId;
              // Fills the vehicle only while it is empty. Choosing a driver whose usual vehicle is
              // v1 sets v1; going on to a driver with v2 then leaves v1 in place, just like a
              // vehicle picked by hand.
              if (usual && !values.vehicle) set("vehicle", usual);
            }}
          />
          <SelectField
            name="vehicle"
            label={t("planner.vehicle")}
            options={withChosen(
              [
                { value: "", label: t("planner.noVehicle") },
                ...vehicles.map(({ id, name, seats }) => ({
                  value: id,
                  label: t("planner.vehicleSeats", { name, seats }),
                })),
              ],
              start.vehicle,
              pickup.vehicle,
            )}
          />
          <DateField
            withTime
            usualDay={start.pickupAt || pickup.arrivesAt || day.day}
            name="pickupAt"
            label={t("planner.pickupTime")}
            required={!!start.pickupAt || !pickup.arrivesAt}
          />
          <FieldRow>
            <NumberField name="drive" label={t("planner.driveTime")} />
            <NumberField name="bags" label={t("planner.bags")} />
          </FieldRow>
          {isRefused(values) && (
            <Callout iconName="warning" role="alert">
              <strong>{common("plan_warnings")}</strong>
              <Warnings warnings={refused!.warnings} {...{ pickup, day, values }} />
            </Callout>
          )}
        </>
      )}
    </FormDialog>
  );
}

/** They name whom and what was just chosen, not what the day still shows. */
function Warnings({
  warnings,
  pickup,
  day,
  values,
}: {
  warnings: PlanWarning[];
  pickup: Pickup;
  day: GroundDay;
  values: PlanForm;
}) {
  const { drivers, vehicles } = day.planner;
  // Names are looked up among all drivers, also those off the team. A value that matches no id,
  // such as a name typed by hand, stands for itself.
  const planned = {
    ...pickup,
    driverName: drivers.find(({ id }) => id === values.driver)?.name ?? values.driver,
    vehicle: vehicles.find(({ id }) => id === values.vehicle)?.name ?? values.vehicle,
  };
  // Swaps in the planned pickup by id and leaves the others as they are, since a warning can
  // concern several trips. The hook is called once, and the function it returns words each
  // warning.
  const wordsOf = usePlanWords(day.pickups.map((each) => (each.id === pickup.id ? planned : each)));
  return warnings.map((warning) => <p key={warning.code + warning.tripKeys.join()}>{wordsOf(warning)}</p>);
}
