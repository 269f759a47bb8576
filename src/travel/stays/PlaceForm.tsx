/*
 * Opens one accommodation for adding or editing. The collection's `formOf` supplies the values and
 * the save, FormDialog runs them, and RecordPeople sits under the fields for the same record.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { AccommodationFields } from "../AccommodationFields";
import { accommodations, type AccommodationRecord } from "../accommodations";

interface PlaceFormProps {
  /** None for a new one. */
  place?: AccommodationRecord;
  onClose: () => void;
}

export function PlaceForm({ place: opened, onClose }: PlaceFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays" });
  const form = useCollection(accommodations).formOf(opened);
  // Read from the form and not from `opened`, so `place` exists for a new record too; its name may
  // still be blank, hence the `thisPlace` label.
  const place = form.initialValues;
  return (
    <FormDialog
      {...form}
      title={t(opened ? "edit" : "add")}
      onSubmit={async (values, submission) => {
        // Awaited before the toast: a save that rejects skips the success notice and passes the
        // error on to FormDialog.
        await form.onSubmit(values, submission);
        notifySuccess(t(opened ? "toasts.updated" : "toasts.added"));
      }}
      onClose={onClose}
    >
      <AccommodationFields />
      <RecordPeople kind="accommodation" id={place.id} label={place.name || t("thisPlace")} version={place.version} />
    </FormDialog>
  );
}
