/*
 * Frames the form for one row of a list, in a new or an edit mode. The form object brings the
 * mode, the context it depends on and the props for FormDialog. Until the context has loaded, a
 * plain modal with the same title stands in, showing progress or a retry. After that come the
 * constant fields, a toggle and the advanced fields.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog, type FormDialogProps } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { onReveal } from "@/kit/browser/reveal";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import type { RowForm } from "./row-form";

interface Props<Values> extends Pick<FormDialogProps<Values>, "title" | "actions" | "isSubmitDisabled" | "onClose"> {
  form: RowForm<Values>;
  createLabel: string;
  /** The fields that are always shown. */
  children: ReactNode;
  advanced: ReactNode;
  advancedAnchor?: string;
  /** Unfolds the rest of a new row, too. */
  opensAdvanced?: boolean;
}

/** The dialog of the ticket form and of the add-on form: a few fields, and the rest folded away. */
export function RowFormDialog<Values extends object>(props: Props<Values>) {
  const { form, createLabel, children, advanced, advancedAnchor, opensAdvanced = false, ...dialog } = props;
  const { mode, context, ...rest } = form;
  const { t } = useTranslation("events");
  // Read on the first render only: an existing row starts unfolded, and a later change of
  // opensAdvanced has no effect.
  const [showsAdvanced, setShowsAdvanced] = useState(mode === "edit" || opensAdvanced);

  if (context.isLoading || context.isError)
    return (
      <BaseModal isOpen size="lg" title={dialog.title} onClose={dialog.onClose}>
        {context.isError ? <RetryPanel message={context.message} onRetry={context.retry} /> : <LoadingPanel />}
      </BaseModal>
    );
  // Folded fields are hidden but stay mounted, so onReveal's callback has an element to hang on
  // and can unfold it. The flex class is dropped along with them, since a display class can
  // override the hidden attribute.
  return (
    <FormDialog {...dialog} {...rest} size="lg" submitLabel={mode === "edit" ? t("common:saveChanges") : createLabel}>
      {children}
      <Button
        variant="transparent"
        hug
        fitContent
        aria-expanded={showsAdvanced}
        data-walkthrough={advancedAnchor}
        endIcon={<Icon name="settings" size={15} />}
        onClick={() => setShowsAdvanced(!showsAdvanced)}
      >
        {t(showsAdvanced ? "tickets.hideAdvancedSettings" : "tickets.showAdvancedSettings")}
      </Button>
      <div
        ref={onReveal(() => setShowsAdvanced(true))}
        hidden={!showsAdvanced}
        className={showsAdvanced ? "tw:flex tw:flex-col tw:gap-4" : undefined}
      >
        {advanced}
      </div>
    </FormDialog>
  );
}
