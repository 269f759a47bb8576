import { Suspense, type FocusEvent, type ReactNode } from "react";
import { lazyPart } from "../lazy-part";
import { cn } from "../cn";
import { fieldFrame } from "../inputs/field-frame";
import { isInvalid, useFieldAria } from "../form/form-field-context";

const PhoneParts = lazyPart(async () => (await import("./PhoneParts")).PhoneParts);

export interface PhoneInputProps {
  id?: string;
  name?: string;
  value?: string | null;
  /**
   * Receives the number with its dial code, "+447700900123", or "" while there is none, and whether what was typed is
   * possible: empty or one whole number.
   */
  onChange: (number: string, isPossible: boolean) => void;
  /** The country that an empty field starts at, "GB"; without it, `PhoneCountryContext`, or that of the language. */
  startCountry?: string;
  /** "section-guardian tel" where a form asks for several people's numbers, or browsers fill in the user's for all. */
  autoComplete?: string;
  onBlur?: (event: FocusEvent<HTMLInputElement>) => void;
  disabled?: boolean;
  placeholder?: string;
  error?: ReactNode;
  className?: string;
  countryAriaLabel?: string;
  "aria-label"?: string;
}

export function PhoneInput({ id = "phone-input", className, ...rest }: PhoneInputProps) {
  const invalid = isInvalid(useFieldAria(rest)["aria-invalid"]);
  return (
    <div className={cn(fieldFrame({ invalid, disabled: rest.disabled ?? false }), "tw:gap-0 tw:px-0", className)}>
      <Suspense>
        <PhoneParts id={id} {...rest} />
      </Suspense>
    </div>
  );
}
