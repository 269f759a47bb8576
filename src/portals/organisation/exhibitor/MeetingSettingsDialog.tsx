/*
 * Edits an exhibitor's meeting settings in a small form. The settings passed in are the first
 * values, version included; on submit the version is split off, and onSave gets it beside the
 * remaining fields. The two further fields are rendered only while "taking" is on.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { NumberField, ToggleField } from "@/kit/form/fields";
import { useNetworkingLabels } from "@/site/useNetworkingLabels";
import type { MeetingSettings } from "./meetings";

interface MeetingSettingsDialogProps {
  isOpen: boolean;
  settings: MeetingSettings;
  /**
   * The version stands apart from the input because useExhibitorMeetingActions sends it as
   * expected_version, to be compared with the stored one, and not as a setting.
   */
  onSave: (change: { version: number; input: Omit<MeetingSettings, "version"> }) => Promise<unknown>;
  onClose: () => void;
}

/** Whether ticket holders can ask for meetings, when, and how many the exhibitor can hold at once. */
export function MeetingSettingsDialog({ settings, onSave, onClose }: MeetingSettingsDialogProps) {
  const { t } = useNetworkingLabels();
  return (
    <FormDialog
      size="sm"
      title={t("exhibitorPage.settings")}
      draftPlace="meeting-settings"
      initialValues={settings}
      onSubmit={({ version, ...input }) => onSave({ version, input })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <ToggleField name="taking" label={t("exhibitorPage.take")} />
          {values.taking && (
            <>
              <ToggleField name="usesEventTimes" label={t("exhibitorPage.useEventTimes")} />
              <NumberField name="meetingsAtOnce" label={t("exhibitorPage.atOnce")} min={1} max={50} required />
            </>
          )}
        </>
      )}
    </FormDialog>
  );
}
