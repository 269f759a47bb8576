/*
 * A small modal with a Formik form of its own, separate from the form that opened it. Checks and
 * server refusals both pass through toFormErrors, so they reach the inputs in the same shape.
 */
import { FormikProvider, useFormik } from "formik";
import { useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import type { FieldErrors } from "./checks";
import { ownSubmit } from "./RowFormDialog";
import { toFormErrors } from "./useRowForm";

interface Props<Values> {
  title: string;
  submitLabel: string;
  initialValues: Values;
  validate: (values: Values) => FieldErrors;
  /** The dialog closes once this is done; refused fields show beside their inputs. */
  onSubmit: (values: Values) => unknown;
  onClose: () => void;
  children: ReactNode;
}

/** A few fields of one time slot or one variant. */
export function SmallFormDialog<Values extends object>({
  title,
  submitLabel,
  onClose,
  children,
  ...props
}: Props<Values>) {
  const { t } = useTranslation();
  // Ties the submit button to the form by id, because the button sits among the modal's actions
  // and not inside the form element.
  const id = useId();
  // Formik takes the initial values once; passing others later does not reset the open form.
  const form = useFormik<Values>({
    initialValues: props.initialValues,
    validate: (values) => toFormErrors(props.validate(values)),
    async onSubmit(values, { setErrors }) {
      try {
        await props.onSubmit(values);
        // Reached only if the save did not throw, so refused input stays on screen.
        onClose();
      } catch (failure) {
        setErrors(toFormErrors(fieldErrorsOf(failure) ?? {}));
      }
    },
  });
  // While a save is running, neither the modal's own close nor the cancel button works.
  return (
    <BaseModal
      isOpen
      size="sm"
      title={title}
      onClose={() => form.isSubmitting || onClose()}
      actions={
        <>
          <Button variant="tertiary" disabled={form.isSubmitting} onClick={onClose}>
            {t("cancel")}
          </Button>
          <Button type="submit" form={id} isLoading={form.isSubmitting}>
            {submitLabel}
          </Button>
        </>
      }
    >
      <FormikProvider value={form}>
        <form id={id} noValidate onSubmit={ownSubmit(form.submitForm)} className="tw:flex tw:flex-col tw:gap-4">
          {children}
        </form>
      </FormikProvider>
    </BaseModal>
  );
}
