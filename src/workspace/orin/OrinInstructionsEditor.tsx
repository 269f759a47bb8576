/*
 * Lets somebody write extra instructions for one skill at one event. The outer component finds the
 * text to start from, loading it first where the skill has stored instructions, and then mounts
 * the form, which takes that text as its initial value. On saving, the form can ask through now
 * what is stored at that moment and compare it with what it started from.
 */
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
import { instructionsNow, instructionsQuery, type OrinSkill } from "./skill-overrides";

interface OrinInstructionsFormProps {
  place: string;
  initialText: string;
  /** As a colleague may have changed them since. */
  now: () => Promise<string>;
  onCancel: () => void;
  onSave: (text: string) => Promise<unknown>;
  onUnsaved: (isUnsaved: boolean) => void;
}

interface OrinInstructionsEditorProps extends Omit<OrinInstructionsFormProps, "place" | "initialText" | "now"> {
  brandId: string;
  eventId: string;
  skill: OrinSkill;
}

export function OrinInstructionsEditor(props: OrinInstructionsEditorProps) {
  const { brandId, eventId, skill, ...form } = props;
  const { slug, override, simulatorInstructions } = skill;
  const { t } = useTranslation("eventManagement", { keyPrefix: "orinSettings" });
  // As it was on opening: what is saved or fails meanwhile takes no typed text away.
  const [storedId] = useState(override?.hasInstructions ? override.id : undefined);
  // The query needs an id even where nothing is stored, so enabled keeps it from running then.
  const stored = useQuery({ ...instructionsQuery(brandId, eventId, storedId ?? ""), enabled: !!storedId });
  // Data is checked before the error, so a failed reload doesn't replace a form that is already
  // open.
  if (!storedId || stored.data) {
    // The suggested text is a start for skills that had no instructions on opening. Where there
    // were some, finding none later means they were removed, which counts as empty.
    const none = storedId ? "" : (simulatorInstructions ?? "");
    // Looks the override up by slug and not by storedId, so that one created since the opening is
    // found too.
    const now = async () => (await instructionsNow(brandId, eventId, slug)) ?? none;
    return (
      <OrinInstructionsForm
        {...form}
        place={`${eventId}/orin/${slug}`}
        now={now}
        initialText={stored.data?.content ?? none}
      />
    );
  }
  if (!stored.isError) return <LoadingBar size="sm" title={t("loadingInstructions")} />;
  return (
    <Callout iconName="error-circle" role="alert">
      {describeEventManagementFailure(stored.error, "load")}
    </Callout>
  );
}

function OrinInstructionsForm({ place, initialText, now, onCancel, onSave, onUnsaved }: OrinInstructionsFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "orinSettings" });
  // The text is trimmed before it is saved. Three spaces become an empty string, which
  // planOverride takes as a wish to remove the instructions.
  return (
    <Form
      initialValues={{ content: initialText }}
      now={async () => ({ content: await now() })}
      draftPlace={place}
      onSubmit={({ content }) => onSave(content.trim())}
    >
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
