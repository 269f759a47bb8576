import { FormikProvider } from "formik";
import { useId, useState, type FormEvent, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { useScrollToFirstError } from "@/kit/form/useScrollToFirstError";
import { useUnsavedMark } from "../page/useUnsavedMark";
import type { RowFormController } from "./useRowForm";

interface Props<Values> {
  controller: RowFormController<Values>;
  title: string;
  createLabel: string;
  headerActions?: ReactNode;
  extraAction?: ReactNode;
  /** The fields that are always shown. */
  children: ReactNode;
  /** Their names: an error in any other field opens the advanced settings. */
  mainFields: readonly string[];
  advanced: ReactNode;
  advancedAnchor?: string;
  isSaveDisabled?: boolean;
  onClose: () => void;
}

/** React hands a dialog's submit on to a form around its opener, although the page doesn't nest them. */
export const ownSubmit = (submit: () => unknown) => (event: FormEvent) => {
  event.preventDefault();
  event.stopPropagation();
  void submit();
};

/** The dialog of the ticket form and of the add-on form: a few fields, and the rest folded away. */
export function RowFormDialog<Values extends object>({ controller, mainFields, onClose, ...props }: Props<Values>) {
  const { form, mode, isSubmitting, canSubmit } = controller;
  const { t } = useTranslation("events");
  const id = useId();
  const question = useConfirm();
  const [showsAdvanced, setShowsAdvanced] = useState(mode === "edit");
  useUnsavedMark("inventoryForm", form.dirty);

  useScrollToFirstError({
    formik: form,
    containerId: `${id}-body`,
    beforeScroll: (_, errors) => {
      if (Object.keys(errors).some((name) => !mainFields.includes(name))) setShowsAdvanced(true);
    },
  });

  async function close() {
    if (isSubmitting) return;
    const request = {
      title: t("common:unsavedChangesTitle"),
      message: t("common:unsavedChangesMessage"),
      confirmLabel: t("common:leave"),
      cancelLabel: t("common:stay"),
      tone: "danger" as const,
    };
    if (!form.dirty || (await question.confirm(request))) onClose();
  }

  return (
    <BaseModal
      isOpen
      size="lg"
      title={props.title}
      headerActions={props.headerActions}
      containerId={`${id}-body`}
      onClose={close}
      additionalContent={question.dialog}
      actions={
        <>
          {props.extraAction}
          <Button variant="tertiary" disabled={isSubmitting} onClick={close}>
            {t("common:cancel")}
          </Button>
          <Button type="submit" form={id} isLoading={isSubmitting} disabled={!canSubmit || props.isSaveDisabled}>
            {mode === "edit" ? t("common:saveChanges") : props.createLabel}
          </Button>
        </>
      }
    >
      {controller.contextError && (
        <RetryPanel message={controller.contextErrorMessage} onRetry={controller.retryContext} />
      )}
      {controller.isContextLoading && <LoadingPanel />}
      {canSubmit && (
        <FormikProvider value={form}>
          <form
            id={id}
            noValidate
            onSubmit={ownSubmit(() => isSubmitting || controller.submit())}
            className="tw:flex tw:flex-col tw:gap-4"
          >
            {props.children}
            <Button
              variant="transparent"
              hug
              fitContent
              aria-expanded={showsAdvanced}
              data-walkthrough={props.advancedAnchor}
              endIcon={<Icon name="settings" size={15} />}
              onClick={() => setShowsAdvanced(!showsAdvanced)}
            >
              {t(showsAdvanced ? "tickets.hideAdvancedSettings" : "tickets.showAdvancedSettings")}
            </Button>
            {showsAdvanced && props.advanced}
          </form>
        </FormikProvider>
      )}
    </BaseModal>
  );
}
