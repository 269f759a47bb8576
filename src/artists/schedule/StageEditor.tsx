/*
 * Shows the dialog for adding or changing a stage, with the form's state taken from the stages
 * collection. The record that was opened, or none, decides the title and whether deleting is
 * offered; the fields below work from the form's initial values, which are there in both cases.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { NumberField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { STAGE_PALETTE } from "./stage-colors";
import { stages as stageList, type StageRecord } from "../stages";
import { StageColorPicker } from "./StageColorPicker";
import { StageRuleFields } from "./StageRuleFields";

interface StageEditorProps {
  /** None for a new one. */
  stage?: StageRecord;
  onDelete: () => void;
  onClose: () => void;
}

export function StageEditor({ stage: opened, onDelete, onClose }: StageEditorProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stages" });
  const stages = useCollection(stageList);
  // The first palette colour that no stage has: if the first two are taken, the third. When all
  // are in use it falls back to the first. It is chosen once, so that the default doesn't shift if
  // the stages change while the dialog is open.
  const [freeColor] = useState(
    () => STAGE_PALETTE.find((color) => stages.rows.every((other) => other.color !== color)) ?? STAGE_PALETTE[0]!,
  );
  const form = stages.formOf(opened, { color: freeColor });
  // Unlike `opened`, this is there for a new stage too, so the parts below can read its fields
  // without a check.
  const stage = form.initialValues;

  return (
    <FormDialog
      {...form}
      size="sm"
      title={t(opened ? "edit" : "add")}
      onClose={onClose}
      actions={
        opened && (
          <Button variant="secondary" onClick={onDelete}>
            {t("delete")}
          </Button>
        )
      }
    >
      <TextField name="name" label={t("name")} required isFirst />
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-4">
        <NumberField name="capacity" label={t("capacity")} min={1} required />
        <Field<string> name="color" className="tw:pt-6">
          {({ id, value, set }) => <StageColorPicker id={id} value={value ?? freeColor} onChange={set} />}
        </Field>
      </div>
      <StageRuleFields stage={stage} />
      <RecordPeople kind="stage" id={stage.id} label={stage.name || t("thisStage")} version={stage.version} />
    </FormDialog>
  );
}
