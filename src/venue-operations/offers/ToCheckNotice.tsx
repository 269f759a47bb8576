/*
 * Holds the form back while reused or relabelled terms are unconfirmed: the Field's check returns
 * its error whatever the value, so it stops objecting only when it is no longer rendered.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { noted } from "@/kit/values/sentences";
import { leftToCheck, type OfferFormValues } from "./offer-form";

/** Names what a change of currency or reused terms have left in the form. It isn't sent until somebody has looked at it. */
export function ToCheckNotice() {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.form" });
  const { and, money, day } = useFormat();
  const { values } = useForm<OfferFormValues>();
  const names = leftToCheck(values);
  // Reached once the button has emptied `toCheck`, or once each listed value was changed or is no
  // longer sent.
  if (!names.length) return null;
  const written = names.map((name) => {
    const value = values[name];
    // offer-form records only amounts and payment days in `toCheck`, so a number is money in minor
    // units and the rest are days.
    const shown = typeof value === "number" ? money(value, values.currency) : day(String(value));
    return noted(t(`checked.${name}`), shown);
  });
  return (
    <Field<OfferFormValues["toCheck"]> name="toCheck" check={() => t("errors.toCheck")}>
      {({ set }) => (
        <Callout iconName="warning">
          <p>{t("toCheck", { fields: and(written) })}</p>
          <Button size="sm" variant="tertiary" onClick={() => set({})}>
            {t("areRight")}
          </Button>
        </Callout>
      )}
    </Field>
  );
}
