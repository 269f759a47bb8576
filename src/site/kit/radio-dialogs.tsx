/*
 * Holds the dialogs of the radio plan: a form for a channel, a form for a call sign, and one that
 * prints the plan. The channel form leaves its values and saving to the `radioChannels`
 * collection, while the call sign form calls the writes of `useRadioActions` itself. In both
 * forms, whether a record is passed in decides between editing and adding, for the title as well
 * as the request. The names of the inputs are the keys of the record, so renaming one means
 * renaming the other.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { PrintDialog } from "@/kit/print/PrintDialog";
import type { Department } from "@/people/departments";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { radioChannels, useRadioActions, type CallSign, type RadioChannel } from "./radio-plan";
import { buildRadioSheet } from "./radio-sheet";

interface RadioChannelDialogProps {
  /** None to add one. */
  channel?: RadioChannel;
  /**
   * Choices for the department field, which isn't drawn at all when there are none.
   */
  departments: Department[];
  onClose: () => void;
}

export function RadioChannelDialog({ channel, departments, onClose }: RadioChannelDialogProps) {
  const { t } = useLostPropertyLabels();
  // Brings the starting values and the submit handler, which is why `FormDialog` is given neither
  // by hand below.
  const form = useCollection(radioChannels).formOf(channel);
  return (
    <FormDialog {...form} size="sm" title={t(channel ? "radio.editChannel" : "radio.addChannel")} onClose={onClose}>
      <div className="tw:grid tw:grid-cols-[100px_1fr] tw:items-start tw:gap-4">
        <TextField
          name="channelLabel"
          id="radio-channel-label"
          label={t("radio.channel")}
          required={t("errors.codes.channel_required")}
          isFirst
        />
        <TextField
          name="name"
          id="radio-channel-name"
          label={t("radio.usedBy")}
          placeholder={t("radio.usedByPlaceholder")}
          required={t("errors.codes.channel_name_required")}
        />
      </div>
      {departments.length > 0 && (
        <SelectField
          name="departmentId"
          id="radio-channel-department"
          label={t("radio.department")}
          placeholder={t("radio.noDepartment")}
          isClearable
          options={departments.map(({ id, name }) => ({ value: id, label: name }))}
        />
      )}
      <TextAreaField
        name="notes"
        id="radio-channel-notes"
        label={t("radio.notes")}
        placeholder={t("radio.notesPlaceholder")}
        rows={2}
      />
    </FormDialog>
  );
}

interface CallSignDialogProps {
  /**
   * Gives the title its name, and a new sign its place. A change to an existing sign is addressed
   * by the sign's own id.
   */
  channel: RadioChannel;
  /** None to add one. */
  sign?: CallSign;
  onClose: () => void;
}

/**
 * For an existing sign, the version sent is the one among the form's values, put over that of the
 * `sign` property. A new sign starts with version 0 merely because the values need one:
 * `addCallSign` takes just the three texts from the input, so the 0 isn't sent.
 */
export function CallSignDialog({ channel, sign, onClose }: CallSignDialogProps) {
  const { t } = useLostPropertyLabels();
  const { addCallSign, updateCallSign } = useRadioActions(useWorkspace().eventId);
  return (
    <FormDialog<Omit<CallSign, "id">>
      size="sm"
      title={t(sign ? "radio.editCallSign" : "radio.callSignTitle", { name: channel.name })}
      initialValues={sign ?? { callSign: "", personName: "", role: "", version: 0 }}
      onSubmit={(input) =>
        sign
          ? updateCallSign({ sign: { ...sign, version: input.version }, input })
          : addCallSign({ channelId: channel.id, input })
      }
      onClose={onClose}
    >
      <TextField
        name="callSign"
        id="radio-call-sign"
        label={t("radio.callSign")}
        placeholder={t("radio.callSignPlaceholder")}
        required={t("errors.codes.call_sign_required")}
        isFirst
      />
      <TextField name="personName" id="radio-person" label={t("radio.person")} />
      <TextField name="role" id="radio-role" label={t("radio.role")} />
    </FormDialog>
  );
}

interface RadioSheetDialogProps {
  channels: RadioChannel[];
  departments: Department[];
  onClose: () => void;
}

export function RadioSheetDialog({ channels, departments, onClose }: RadioSheetDialogProps) {
  const { t } = useLostPropertyLabels();
  // Translated here because `buildRadioSheet` is called as a plain function and uses no hooks. The
  // title serves both the dialog and the printed page.
  const labels = {
    title: t("radio.sheetTitle"),
    channel: t("radio.channel"),
    for: t("radio.for"),
    callSign: t("radio.callSign"),
    person: t("radio.person"),
    role: t("radio.role"),
    none: t("radio.noCallSigns"),
  };
  return <PrintDialog title={labels.title} page={buildRadioSheet(channels, departments, labels)} onClose={onClose} />;
}
