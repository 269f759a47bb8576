/*
 * Presets one text field for emails, passwords and one-time codes. The caller's props are spread
 * last in each, so whatever a page passes wins over the preset, `required` included.
 */
import { Eye, EyeOff } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { TextField, type TextFieldProps } from "@/kit/form/TextField";

export function EmailField(props: TextFieldProps) {
  return <TextField required type="email" autoComplete="email" autoCapitalize="none" spellCheck={false} {...props} />;
}

/**
 * `autoComplete` is mandatory here, because it tells password managers whether to fill in a saved
 * password or offer a new one.
 */
export function PasswordField(props: TextFieldProps & { autoComplete: "current-password" | "new-password" }) {
  const { t } = useTranslation("auth");
  // Kept per field, so showing one password leaves another on the same page hidden.
  const [isVisible, setIsVisible] = useState(false);
  return (
    <TextField
      required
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

/** A six-digit code; pasted spaces and dashes fall away, and digits of a Japanese keyboard count too. */
export function CodeField(props: TextFieldProps) {
  // The order in `clean` matters. NFKC first turns full-width digits into ASCII ones, which `\D`
  // would otherwise drop; cutting comes last, so that separators use up none of the six places:
  // "１２３-4567" becomes "123-4567", then "1234567", then "123456".
  return (
    <TextField
      required
      isFirst
      inputMode="numeric"
      autoComplete="one-time-code"
      clean={(text) => text.normalize("NFKC").replaceAll(/\D/g, "").slice(0, CODE_LENGTH)}
      inputClassName="tw:h-11 tw:text-center tw:text-xl tw:font-medium tw:tracking-[0.4em] tw:tabular-nums tw:placeholder:text-base tw:placeholder:font-normal tw:placeholder:tracking-normal"
      {...props}
    />
  );
}
