import { getI18n } from "react-i18next";
import { isValidEmail } from "../values/email-address";
import { toWebAddress } from "../values/web-address";

/** Gives the message for a value that is not acceptable, else nothing. */
type Validator = (value: unknown) => string | undefined;

const textOf = (value: unknown): string => String(value ?? "").trim();
const isEmpty = (value: unknown): boolean => (Array.isArray(value) ? value.length === 0 : textOf(value) === "");

/** Only `required` objects to an empty field. The default message is read late, in the language of that moment. */
function whenFilled(accepts: (text: string) => boolean, message: string | undefined, key: string, values = {}) {
  return (value: unknown) =>
    isEmpty(value) || accepts(textOf(value)) ? undefined : (message ?? getI18n().t(key, values));
}

function isWebAddress(text: string, isSchemeOptional: boolean): boolean {
  const hasScheme = /^[a-z][a-z\d+.-]*:(?!\d)/i.test(text);
  if (hasScheme) return /^https?:\/\/[^/]/i.test(text) && toWebAddress(text) !== null;
  return isSchemeOptional && /^[^/.@]+(\.[^/.@]+)+(\/|$)/.test(text) && toWebAddress(`https://${text}`) !== null;
}

/** Makers of field checks: `validators.compose(validators.required(), validators.email())(value)`. */
export const validators = {
  required:
    (message?: string): Validator =>
    (value) =>
      isEmpty(value) ? (message ?? getI18n().t("common:required")) : undefined,

  email: (message?: string): Validator => whenFilled(isValidEmail, message, "common:invalidEmail"),

  minNumber: (min: number, message?: string): Validator =>
    whenFilled((text) => Number.isFinite(Number(text)) && Number(text) >= min, message, "common:numberAtLeast", {
      min,
    }),

  webAddress: ({
    isSchemeOptional = false,
    message,
  }: { isSchemeOptional?: boolean; message?: string } = {}): Validator =>
    whenFilled((text) => isWebAddress(text, isSchemeOptional), message, "common:invalidWebAddress"),

  /** An uploaded picture's address is a path where no media host is set. */
  imageAddress: (message?: string): Validator =>
    whenFilled(
      (text) => /^\/[^/\\]/.test(text) || /^https?:\/\/[^\s/]/i.test(text),
      message,
      "common:invalidImageAddress",
    ),

  /** The first objection of several checks. */
  compose:
    (...checks: Validator[]): Validator =>
    (value) =>
      checks.reduce<string | undefined>((message, check) => message ?? check(value), undefined),
};
