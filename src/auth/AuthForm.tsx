import { useState, type ElementType } from "react";
import { Form, FormFailure, type FormProps } from "@/kernel/form/Form";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { useForm } from "@/kit/form/useForm";

/** A form that asks for credentials: it keeps no draft, and its first values are only a start. */
export function AuthForm<Values extends object>(props: FormProps<Values>) {
  const [initialValues] = useState(props.initialValues);
  return <Form draftName={false} now={false} {...props} initialValues={initialValues} />;
}

/** The page's one main button. */
export function AuthButton<As extends ElementType = "button">(props: ButtonProps<As>) {
  return <Button<As> fullWidth {...props} className={cn("tw:h-10", props.className)} />;
}

/** The form's submit button, under what went wrong the last time. */
export function AuthSubmit({ isLoading, ...rest }: ButtonProps) {
  const { isSubmitting } = useForm();
  return (
    <>
      <FormFailure />
      <AuthButton type="submit" isLoading={isSubmitting || isLoading} {...rest} />
    </>
  );
}
