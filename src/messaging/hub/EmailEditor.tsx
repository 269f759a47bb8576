/*
 * Edits an email either as plain text or as visual blocks, inside a form that someone else
 * provides. The form values are the only record of the mode: a design document means blocks, none
 * means plain text. `switchEditor` changes the mode by patching those values, asking first where
 * content would be lost. The fields, design picker and builder then follow from the same values.
 */
import { useTranslation } from "react-i18next";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { EmailContentFields, type ContentProps } from "./content-fields";
import { isWholeEmail, type EmailDesignDocument } from "../design-document";
import type { DesignEditorProps } from "../designer/DesignEditor";
import { DesignPicker } from "../designer/DesignPicker";
import { asBlocks } from "./templates/template-rules";
import { VisualBuilder } from "./VisualBuilder";

interface EmailEditorProps
  extends
    ContentProps,
    Pick<DesignEditorProps, "brandId" | "eventId" | "purpose" | "onStartFromTemplate" | "onAskOrin"> {
  /** What the plain editor starts from when the blocks are given up. */
  savedBody: string;
}

/** The email of the form around it, in plain text or in blocks, and the design that it goes into. */
export function EmailEditor({ hasEvent, isDraft, savedBody, ...builder }: EmailEditorProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "builder" });
  const { t: templatesT } = useTranslation("marketing", { keyPrefix: "emailTemplates" });
  const { values, patch } = useForm<{ body: string; designDocument: EmailDesignDocument | null; designId: string }>();
  const { confirm, dialog } = useConfirm();
  const { designId } = values;
  const isVisual = !!values.designDocument;

  async function switchEditor(toVisual: boolean) {
    // Choosing the current mode again must not ask or overwrite anything.
    if (toVisual === isVisual) return;
    if (toVisual) {
      // Of an email that was uploaded as finished HTML, only the words stay.
      const question = {
        title: templatesT("editTextTitle"),
        message: templatesT("editTextMessage"),
        confirmLabel: t("visual"),
      };
      // Only a whole HTML email raises the question; a plain body converts straight away.
      // Declining leaves the form as it was.
      if (isWholeEmail(values.body) && !(await confirm(question))) return;
      return patch({ designDocument: asBlocks(values.body) });
    }
    const question = { title: t("toPlainTitle"), message: t("toPlainMessage"), confirmLabel: t("toPlain") };
    const hasContent = !!values.designDocument?.blocks.length;
    // An empty block document is dropped without asking. The body goes back to `savedBody`, so the
    // words written in the blocks aren't carried over.
    if (!hasContent || (await confirm(question))) patch({ designDocument: null, body: savedBody });
  }

  // The design picker is missing only for a whole HTML email in plain mode; once it is turned into
  // blocks, the picker appears.
  return (
    <>
      <SegmentedSwitch
        ariaLabel={t("modeLabel")}
        className="tw:self-start"
        options={[
          { value: true, label: t("visual") },
          { value: false, label: t("plain") },
        ]}
        value={isVisual}
        onChange={(toVisual: boolean) => void switchEditor(toVisual)}
      />
      <EmailContentFields {...{ hasEvent, isDraft }} showBody={!isVisual} />
      {(isVisual || !isWholeEmail(values.body)) && (
        <DesignPicker brandId={builder.brandId} designId={designId} onChange={(next) => patch({ designId: next })} />
      )}
      {isVisual && <VisualBuilder {...builder} designId={designId} />}
      {dialog}
    </>
  );
}
