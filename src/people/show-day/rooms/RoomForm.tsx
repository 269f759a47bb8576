/*
 * Adds a dressing room or edits one, depending on whether a room is passed. The collection's
 * formOf supplies the values and the submit, which this form wraps to add a notice.
 */
import type { StageRecord } from "@/artists/stages";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { useCollection } from "@/workspace/useCollection";
import { dressingRooms, type DressingRoom } from "./dressing-rooms";
import { useShowDayLabels } from "../useShowDayLabels";

interface RoomFormProps {
  /** None for a new one. */
  room?: DressingRoom;
  /**
   * Offered after a first option with the value "", which makes the room shared. The hint on
   * naming appears only with more than one stage.
   */
  stages: StageRecord[];
  onClose: () => void;
}

export function RoomForm({ room, stages, onClose }: RoomFormProps) {
  const { t } = useShowDayLabels();
  const form = useCollection(dressingRooms).formOf(room);
  // The spread comes first so that the onSubmit below replaces the one from form. The section with
  // capacity and notes starts open if the room has either, so filled values aren't hidden.
  return (
    <FormDialog
      {...form}
      size="sm"
      title={t(room ? "dressingRooms.form.editRoom" : "dressingRooms.form.addRoom")}
      submitLabel={room ? t("actions.save") : t("dressingRooms.form.addRoom")}
      onSubmit={async (values, submission) => {
        // Awaited before the notice: a rejected save leaves the function here, so the dialog gets
        // the failure and no success is announced.
        await form.onSubmit(values, submission);
        notifySuccess(t(room ? "dressingRooms.toasts.roomSaved" : "dressingRooms.toasts.roomAdded"));
      }}
      onClose={onClose}
    >
      <TextField
        isFirst
        name="name"
        label={t("dressingRooms.form.name")}
        placeholder={t("dressingRooms.form.namePlaceholder")}
        hint={stages.length > 1 && t("dressingRooms.form.nameHint")}
        required={t("dressingRooms.form.nameRequired")}
      />
      <SelectField
        name="stageId"
        label={t("dressingRooms.form.stage")}
        options={[
          { value: "", label: t("dressingRooms.form.shared") },
          ...stages.map(({ id, name }) => ({ value: id, label: name })),
        ]}
      />
      <CollapsibleSection title={t("dressingRooms.form.moreDetails")} defaultOpen={!!(room?.capacity || room?.notes)}>
        <div className="tw:flex tw:flex-col tw:gap-4">
          <NumberField name="capacity" label={t("dressingRooms.form.capacity")} min={1} />
          <TextAreaField name="notes" label={t("dressingRooms.form.notes")} />
        </div>
      </CollapsibleSection>
    </FormDialog>
  );
}
