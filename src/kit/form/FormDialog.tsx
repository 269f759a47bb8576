/*
 * Puts a form into a modal whose buttons stand in the modal's action bar, outside the form
 * element. While a submit is running, the dialog refuses to close, cancel is disabled and further
 * submits are dropped. The caller does the checking and sending, and clears isSubmitting to free
 * the dialog again.
 */
import { useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal, type BaseModalProps } from "../dialogs/BaseModal";
import { Button } from "../actions/Button";
import { Callout } from "../status/Callout";

export interface FormDialogProps extends Pick<BaseModalProps, "isOpen" | "onClose" | "title" | "size"> {
  submitLabel: ReactNode;
  onSubmit: () => void;
  isSubmitting?: boolean;
  /** Why the last submit failed, where no field says so. */
  failure?: ReactNode;
  children: ReactNode;
}

/** A dialog that holds one form. A press beside it doesn't throw away what was typed. */
export function FormDialog({
  submitLabel,
  onSubmit,
  isSubmitting = false,
  failure,
  children,
  onClose,
  ...rest
}: FormDialogProps) {
  const { t } = useTranslation();
  // Links the submit button to the form by id; from outside the form it would otherwise submit
  // nothing.
  const id = useId();
  return (
    <BaseModal
      {...rest}
      destroyOnClose
      shouldCloseOnOverlayClick={false}
      onClose={() => !isSubmitting && onClose()}
      actions={
        <>
          <Button variant="tertiary" disabled={isSubmitting} onClick={onClose}>
            {t("cancel")}
          </Button>
          <Button type="submit" form={id} isLoading={isSubmitting}>
            {submitLabel}
          </Button>
        </>
      }
    >
      <form
        id={id}
        noValidate
        className="tw:flex tw:flex-col tw:gap-4"
        onSubmit={(event) => {
          // Without this the browser would send the form itself and load a new page.
          event.preventDefault();
          // The browser's own checks are off through noValidate, so onSubmit is also called with
          // empty or invalid fields.
          if (!isSubmitting) onSubmit();
        }}
      >
        {children}
        {failure && (
          <Callout role="alert" iconName="error-circle">
            {failure}
          </Callout>
        )}
      </form>
    </BaseModal>
  );
}
