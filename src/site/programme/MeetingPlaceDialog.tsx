/*
 * Adds a meeting place or edits an existing one; whether a place is given decides the title, the
 * button text and which action runs. The lowest table count allowed travels with the form's
 * values, so the number field checks against it. An edited place goes back with the version held
 * in those values.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { parse } from "@/kernel/api/record";
import { NumberField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useNetworkingLabels } from "../useNetworkingLabels";
import { MeetingPlace } from "./networking";
import { useNetworkingActions } from "./useNetworkingActions";

interface MeetingPlaceDialogProps {
  eventId: string;
  /** None for a new one. */
  place?: MeetingPlace;
  onClose: () => void;
}

/**
 * Null is in the type because the number field can be emptied. lowestTableCount and inUse steer
 * that field and are no part of the input.
 */
const FRESH = { name: "", tableCount: 1 as number | null, lowestTableCount: 1, inUse: false, version: 0 };

export function MeetingPlaceDialog({ eventId, place, onClose }: MeetingPlaceDialogProps) {
  const { t } = useNetworkingLabels();
  const { addPlace, updatePlace } = useNetworkingActions(eventId);
  return (
    <FormDialog<typeof FRESH>
      size="sm"
      title={place ? t("places.editTitle", { name: place.name }) : t("places.addTitle")}
      submitLabel={place ? t("actions.save") : t("places.add")}
      initialValues={place ?? FRESH}
      valuesOf={(copy) => parse(MeetingPlace, copy)}
      onSubmit={({ name, tableCount, version }) => {
        // The assertion leans on the number field being required.
        const input = { name: name.trim(), tableCount: tableCount! };
        return place ? updatePlace({ place: { ...place, version }, input }) : addPlace(input);
      }}
      onClose={onClose}
    >
      {({ values: { lowestTableCount: lowest, inUse } }) => {
        // One message serves for an empty, an unreadable and an out-of-range number. With a lowest
        // of 3, the counts 2 and 201 are refused, while 3 and 200 pass.
        const wrong = t("places.tablesError", { lowest });
        return (
          <>
            <TextField
              name="name"
              label={t("places.name")}
              placeholder={t("places.namePlaceholder")}
              maxLength={120}
              required={t("errors.codes.name_required")}
              isFirst
            />
            <NumberField
              name="tableCount"
              label={t("places.tables")}
              hint={inUse ? t("places.tablesInUse", { count: lowest }) : t("places.tablesHint")}
              required={wrong}
              unreadable={wrong}
              check={(count) => count !== null && (count < lowest || count > 200) && wrong}
            />
          </>
        );
      }}
    </FormDialog>
  );
}
