import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { useForm } from "@/kit/form/useForm";
import { PreviewFrame } from "@/kit/html/PreviewFrame";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { blankDocument, type EmailDesignDocument } from "../design-document";
import { DesignEditor, type DesignEditorProps } from "../DesignEditor";
import { useDesignPreview } from "../designer/useDesignPreview";

type VisualBuilderProps = Omit<DesignEditorProps, "value" | "onChange" | "mode">;

/** The form's `designDocument` as it will arrive, and the way into the builder, which takes the whole window. */
export function VisualBuilder({ readOnly, onAskOrin, ...editor }: VisualBuilderProps) {
  const { t } = useTranslation("messaging");
  const { values, set } = useForm<{ name: string; preheader: string; designDocument: EmailDesignDocument | null }>();
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  const content = values.designDocument ?? blankDocument("content");
  const { brandId, designId, eventId } = editor;
  const preview = useDesignPreview(brandId, { kind: "content", content, designId, eventId }, { enabled: !isOpen });
  return (
    <>
      {!readOnly && (
        <Button variant="tertiary" fitContent onClick={() => setOpen(true)}>
          {t("builder.openBuilder")}
        </Button>
      )}
      {!content.blocks.length && <p className="tw:text-ink-soft">{t("builder.empty")}</p>}
      {preview.isError && <RetryPanel onRetry={preview.retry} />}
      {content.blocks.length > 0 && preview.html && <PreviewFrame title={t("builder.preview")} html={preview.html} />}
      {isOpen && (
        <BaseModal
          isOpen
          size="full"
          title={t("builder.modalTitle", { name: values.name || t("editor.untitled") })}
          shouldCloseOnEsc={false}
          onClose={close}
          actions={<Button onClick={close}>{t("builder.done")}</Button>}
        >
          <DesignEditor
            {...editor}
            mode="content"
            preheader={values.preheader}
            value={values.designDocument}
            onChange={(document) => set("designDocument", document)}
            onAskOrin={
              onAskOrin &&
              (() => {
                close();
                onAskOrin();
              })
            }
          />
        </BaseModal>
      )}
    </>
  );
}
