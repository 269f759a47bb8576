/*
 * Edits the two day buffers around a hired item in a form dialog. A buffer that isn't set opens as
 * 1, while a field the user empties is handed to onSave as 0; since only null and undefined get
 * the default, a stored 0 opens as 0. The version that came with the settings travels through the
 * form's values without a field of its own and goes back with the save, and the draft's place is
 * separate for each event.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { NumberField } from "@/kit/form/fields";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HireSettings } from "./hire";

interface HireSettingsModalProps {
  settings: HireSettings;
  onSave: (input: HireSettings) => unknown;
  onClose: () => void;
}

/** How long before and after its days a hired item is there. */
export function HireSettingsModal({ settings, onSave, onClose }: HireSettingsModalProps) {
  const { t } = useHireListsFormat();
  const { eventId } = useWorkspace();
  return (
    <FormDialog
      size="sm"
      title={t("settings.title")}
      submitLabel={t("actions.save")}
      cancelLabel={t("actions.cancel")}
      draftPlace={`hire-settings/${eventId}`}
      initialValues={{
        bufferBeforeDays: settings.bufferBeforeDays ?? 1,
        bufferAfterDays: settings.bufferAfterDays ?? 1,
        version: settings.version,
      }}
      onSubmit={({ bufferBeforeDays, bufferAfterDays, version }) =>
        // An emptied field stands for none.
        onSave({ bufferBeforeDays: bufferBeforeDays ?? 0, bufferAfterDays: bufferAfterDays ?? 0, version })
      }
      onClose={onClose}
    >
      <p>{t("settings.body")}</p>
      <FieldRow>
        <NumberField name="bufferBeforeDays" id="hire-settings-before" label={t("settings.before")} max={14} isFirst />
        <NumberField name="bufferAfterDays" id="hire-settings-after" label={t("settings.after")} max={14} />
      </FieldRow>
    </FormDialog>
  );
}
