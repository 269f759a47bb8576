/*
 * Lets the user pick one line in a searchable select and gives the whole line to onChoose. The
 * form holds just the line's id and looks the line up again on submit, so the chosen one must
 * still be among the lines by then. An empty id means that nothing is chosen yet and keeps
 * submitting disabled.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HireLine } from "./hire";

interface ChooseLineDialogProps {
  title: string;
  body: string;
  /** Those that can be chosen. */
  lines: readonly HireLine[];
  submitLabel: string;
  /**
   * Gets the entry found in lines, not a copy kept by the form.
   */
  onChoose: (line: HireLine) => unknown;
  onClose: () => void;
}

/** Chooses another item of the same list, into which something goes. */
export function ChooseLineDialog({ title, body, lines, submitLabel, onChoose, onClose }: ChooseLineDialogProps) {
  const { t } = useHireListsFormat();
  return (
    <FormDialog
      size="sm"
      title={title}
      submitLabel={submitLabel}
      cancelLabel={t("actions.cancel")}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ lineId: "" }}
      isSubmitDisabled={({ lineId }) => !lineId}
      onSubmit={({ lineId }) => onChoose(lines.find(({ id }) => id === lineId)!)}
      onClose={onClose}
    >
      <p>{body}</p>
      <SelectField
        name="lineId"
        label={t("add.name")}
        isSearchable
        options={lines.map(({ id, name, quantity }) => ({ value: id, label: `${name} (${quantity})` }))}
      />
    </FormDialog>
  );
}
