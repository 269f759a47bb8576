/*
 * Connects inputs to the surrounding form by field name. `TextField` does the work: it takes value
 * and helpers from `FormField`, cleans what is typed and stores it. The email, password and code
 * fields only preset its attributes, and since the caller's props come last, those win.
 */
import { Eye, EyeOff } from "lucide-react";
import { useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { FormField } from "@/kit/form/FormField";
import { Input, type InputProps } from "@/kit/inputs/Input";

export interface TextFieldProps extends InputProps {
  name: string;
  label: string;
  hint?: ReactNode;
  /** The field that the page opens in. */
  isFirst?: boolean;
  /** Tidies what is typed or pasted. */
  clean?: (text: string) => string;
}

/**
 * `onChange` is taken out of `rest` because `rest` is spread last and would replace the handler
 * that stores the value. A caller's `onBlur` stays in `rest` and does replace the one below.
 */
export function TextField({ name, label, hint, isFirst, clean, className, onChange, ...rest }: TextFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  // Runs after mounting, when the ref is filled, and again only if `isFirst` changes, so typing
  // never pulls the focus back.
  useEffect(() => {
    if (isFirst) input.current?.focus();
  }, [isFirst]);
  return (
    <FormField name={name} label={label} hint={hint} className={className}>
      {({ field, helpers }) => (
        <Input
          {...field}
          ref={input}
          onChange={(event) => {
            // The form gets the cleaned text, while the caller's `onChange` gets the event with
            // the raw input: for a code typed as "12-34" the form stores "1234" and the event
            // still says "12-34".
            void helpers.setValue(clean ? clean(event.target.value) : event.target.value);
            onChange?.(event);
          }}
          // Passing an empty field on the way to a link is no mistake yet, and an error would move that link.
          onBlur={(event) => field.value && field.onBlur(event)}
          {...rest}
        />
      )}
    </FormField>
  );
}

export function EmailField(props: TextFieldProps) {
  return <TextField type="email" autoComplete="email" autoCapitalize="none" spellCheck={false} {...props} />;
}

export function PasswordField(props: TextFieldProps & { autoComplete: "current-password" | "new-password" }) {
  const { t } = useTranslation("auth");
  // Only the input's `type` depends on this, so switching leaves the form's value alone.
  const [isVisible, setIsVisible] = useState(false);
  return (
    <TextField
      type={isVisible ? "text" : "password"}
      autoCapitalize="none"
      spellCheck={false}
      endIcon={
        <Button
          variant="transparent"
          size="icon-compact"
          className="tw:-mr-1.5"
          aria-label={t(isVisible ? "hidePassword" : "showPassword")}
          onClick={() => setIsVisible(!isVisible)}
        >
          {isVisible ? <EyeOff aria-hidden size={16} /> : <Eye aria-hidden size={16} />}
        </Button>
      }
      {...props}
    />
  );
}

export const CODE_LENGTH = 6;

/** A six-digit code; pasted spaces and dashes fall away. */
export function CodeField(props: TextFieldProps) {
  // Stripping comes before cutting: "123-4567" gives "123456", where cutting first would leave
  // "12345".
  return (
    <TextField
      isFirst
      inputMode="numeric"
      autoComplete="one-time-code"
      clean={(text) => text.replaceAll(/\D/g, "").slice(0, CODE_LENGTH)}
      inputClassName="tw:h-11 tw:text-center tw:text-xl tw:font-medium tw:tracking-[0.4em] tw:tabular-nums tw:placeholder:text-base tw:placeholder:font-normal tw:placeholder:tracking-normal"
      {...props}
    />
  );
}

/** Two fields side by side where there is room. */
export function FieldPair({ children }: { children: ReactNode }) {
  // `items-start` keeps a field at its own height when an error makes its neighbour taller.
  return <div className="tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2">{children}</div>;
}
