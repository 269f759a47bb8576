import { Form, FormikProvider, useFormik, useFormikContext } from "formik";
import type { FormikErrors, FormikHelpers, FormikProps, FormikValues } from "formik";
import { useEffect, useRef, type ElementType, type ReactNode } from "react";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { describeFailure } from "./failure";

interface AuthFormProps<Values> {
  initialValues: Values;
  /** Messages by field; a field without a problem may be left undefined. */
  validate?: (values: Values) => FormikErrors<Values>;
  /** What it throws is shown beside the refused fields, or else above the submit button. */
  onSubmit: (values: Values, helpers: FormikHelpers<Values>) => Promise<unknown> | void;
  /** Said of a failure that brings no words of its own. */
  failureText?: string;
  children: ReactNode | ((form: FormikProps<Values>) => ReactNode);
}

function withoutEmpty<Errors extends object>(errors: Errors): Errors {
  for (const name in errors) if (!errors[name]) delete errors[name];
  return errors;
}

const REFUSED = "[aria-invalid=true]:is(input, button, [tabindex]), [aria-invalid=true] input";
const TRIED_AGAIN = "[autocomplete=current-password], [autocomplete=one-time-code], [type=submit]";

/** The submit button was disabled while it ran, which leaves the keyboard nowhere. */
function focusWhatToMend(form: HTMLFormElement, hasFailed: boolean): void {
  form.querySelector<HTMLElement>(hasFailed ? TRIED_AGAIN : REFUSED)?.focus();
}

export function AuthForm<Values extends FormikValues>(props: AuthFormProps<Values>) {
  const { initialValues, validate, onSubmit, failureText, children } = props;
  const element = useRef<HTMLFormElement>(null);
  const form = useFormik<Values>({
    initialValues,
    validate: validate && ((values) => withoutEmpty(validate(values))),
    // Leaving a field must not wipe what the server said of it.
    validateOnBlur: false,
    async onSubmit(values, helpers) {
      helpers.setStatus(undefined);
      try {
        await onSubmit(values, helpers);
      } catch (failure) {
        const refused = Object.entries(fieldErrorsOf(failure) ?? {});
        const isShown = ([name]: [string, string]) => element.current?.elements.namedItem(name);
        for (const [name, message] of refused.filter(isShown)) helpers.setFieldError(name, message);
        if (refused.length && refused.every(isShown)) return;
        helpers.setStatus(refused.find((each) => !isShown(each))?.[1] ?? describeFailure(failure, failureText));
      }
    },
  });

  const { submitCount, isSubmitting } = form;
  const hasFailed = !!form.status;
  useEffect(() => {
    if (submitCount && !isSubmitting && element.current) focusWhatToMend(element.current, hasFailed);
  }, [submitCount, isSubmitting, hasFailed]);

  return (
    <FormikProvider value={form}>
      {/* Should the script fail, a form that posts keeps the password out of the address. */}
      <Form ref={element} method="post" noValidate className="tw:flex tw:flex-col tw:gap-4">
        {typeof children === "function" ? children(form) : children}
      </Form>
    </FormikProvider>
  );
}

/** The page's one main button. */
export function AuthButton<As extends ElementType = "button">(props: ButtonProps<As>) {
  return <Button<As> fullWidth {...props} className={cn("tw:h-10", props.className)} />;
}

/** The form's submit button, under what went wrong the last time. */
export function AuthSubmit({ isLoading, ...rest }: ButtonProps) {
  const { isSubmitting, status } = useFormikContext();
  return (
    <>
      {typeof status === "string" && <AuthLayoutWarning>{status}</AuthLayoutWarning>}
      <AuthButton type="submit" isLoading={isSubmitting || isLoading} {...rest} />
    </>
  );
}
