/*
 * Previews the form's email design and opens the builder for it in a full-size modal. The design
 * lives in the surrounding form: the editor reads it from `values` and writes each change back
 * with `set`, so closing the modal has nothing to hand over. Closing goes through `close`, which
 * refuses while uploads are pending.
 */
import { useState, type ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { PendingUploads } from "@/kernel/uploads/useUpload";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { useForm } from "@/kit/form/useForm";
import { showToast } from "@/kit/popups/toast";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import type { EmailDesignDocument } from "../design-document";
import { DesignEditor, fetchDesigner, type DesignEditorProps } from "../designer/DesignEditor";
import { EmailPreview } from "./EmailPreview";

/**
 * Waits for `fetchDesigner` before giving out `DesignEditor`; until then the modal shows the
 * `waiting` panel.
 */
const Editor = whenWanted(async (): Promise<ComponentType<DesignEditorProps & { onClose: () => void }>> => {
  await fetchDesigner();
  return DesignEditor;
});

/**
 * `value`, `onChange` and `mode` are set in here, so callers can't pass them.
 */
type VisualBuilderProps = Omit<DesignEditorProps, "value" | "onChange" | "mode" | "readOnly">;

/** The form's `designDocument` as it will arrive, and the way into the builder, which takes the whole window. */
export function VisualBuilder({ onAskOrin, ...editor }: VisualBuilderProps) {
  const { t } = useTranslation("messaging");
  const { values, set } = useForm<{ name: string; preheader: string; designDocument: EmailDesignDocument | null }>();
  const [isOpen, setOpen] = useState(false);
  // One set for the component's whole life, shared through `PendingUploads`. Changing it causes no
  // render, so `close` reads its size at the moment of the click.
  const [uploads] = useState(() => new Set<object>());
  function close(): boolean {
    if (uploads.size) showToast(t("common:form.stillUploading"), "warning");
    else setOpen(false);
    // Tells the caller whether the modal closed; `onAskOrin` goes ahead only on true.
    return !uploads.size;
  }
  const { brandId, designId, eventId } = editor;
  // The preview is paused while the builder is open, as each edit changes `designDocument` and
  // would otherwise ask for a new rendering.
  return (
    <>
      <Button variant="tertiary" fitContent onClick={() => setOpen(true)}>
        {t("builder.openBuilder")}
      </Button>
      <EmailPreview {...{ brandId, designId, eventId }} designDocument={values.designDocument} isPaused={isOpen} />
      {isOpen && (
        <BaseModal
          isOpen
          size="full"
          title={t("builder.modalTitle", { name: values.name || t("editor.untitled") })}
          shouldCloseOnEsc={false}
          containerClassName="tw:[--designer-height:max(480px,100dvh-12.5rem)]"
          onClose={close}
          actions={<Button onClick={close}>{t("builder.done")}</Button>}
        >
          <PendingUploads value={uploads}>
            <Editor
              {...editor}
              waiting={<LoadingPanel />}
              onClose={close}
              mode="content"
              preheader={values.preheader}
              value={values.designDocument}
              onChange={(document) => set("designDocument", document)}
              onAskOrin={onAskOrin && (() => close() && onAskOrin())}
            />
          </PendingUploads>
        </BaseModal>
      )}
    </>
  );
}
