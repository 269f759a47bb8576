import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { Button } from "@/kit/actions/Button";
import { TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { describeEventManagementFailure } from "../describe-failure";
import { instructionsQuery, type SkillOverride } from "./skill-overrides";

interface OrinInstructionsFormProps {
  initialText: string;
  onCancel: () => void;
  onSave: (text: string) => Promise<unknown>;
  onUnsaved: (isUnsaved: boolean) => void;
}

interface OrinInstructionsEditorProps extends Omit<OrinInstructionsFormProps, "initialText"> {
  brandId: string;
  eventId: string;
  override: SkillOverride | null;
  /** What to start from where the event has no instructions yet. */
  simulatorInstructions?: string | null;
}

export function OrinInstructionsEditor(props: OrinInstructionsEditorProps) {
  const { brandId, eventId, override, simulatorInstructions, ...form } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "orinSettings" });
  // As it was on opening: what is saved or fails meanwhile takes no typed text away.
  const [storedId] = useState(override?.hasInstructions ? override.id : undefined);
  const stored = useQuery({ ...instructionsQuery(brandId, eventId, storedId ?? ""), enabled: !!storedId });
  if (!storedId || stored.data)
    return <OrinInstructionsForm {...form} initialText={stored.data?.content ?? simulatorInstructions ?? ""} />;
  if (!stored.isError) return <LoadingBar size="sm" title={t("loadingInstructions")} />;
  return (
    <Callout iconName="error-circle" role="alert">
      {describeEventManagementFailure(stored.error, "load")}
    </Callout>
  );
}

function OrinInstructionsForm({ initialText, onCancel, onSave, onUnsaved }: OrinInstructionsFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "orinSettings" });
  return (
    <Form initialValues={{ content: initialText }} draftName={false} onSubmit={({ content }) => onSave(content.trim())}>
      <TextAreaField
        isFirst
        autoResize
        name="content"
        label={t("instructionsLabel")}
        hint={t("instructionsHint")}
        rows={4}
      />
      <div className="tw:flex tw:gap-2">
        <SubmitButton size="sm">{t("save")}</SubmitButton>
        <Button size="sm" variant="tertiary" onClick={onCancel}>
          {t("cancel")}
        </Button>
      </div>
      <TellUnsaved onUnsaved={onUnsaved} />
    </Form>
  );
}
