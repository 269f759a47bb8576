/*
 * Shows a live summary of the form's values: title, template, start, place, and each named row
 * with its price. It keeps no state of its own and derives everything again on each render.
 */
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { toApiClock } from "../form/wall-clock";
import { figuresOf, rowsOf } from "../wizard/rows/rows";
import { findEventTemplate } from "../wizard/templates/catalogue";
import { ROW_KINDS } from "../wizard/templates/template";
import { templateTitle } from "../wizard/templates/template-texts";
import { currencyCodeOf, type EventWizardValues } from "../wizard/wizard-values";
import { isPrice } from "./guest-values";

/** The event so far. */
export function GuestSummary({ values }: { values: EventWizardValues }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const currency = currencyCodeOf(values);
  // Without a template the lookup gets an empty ID, and the subtitle appears only if a template is
  // found.
  const template = findEventTemplate(values.createdFrom?.templateId ?? "");
  // Rows come in the order of `ROW_KINDS`, then in their own order. Those with a blank name are
  // left out, so a row just added doesn't show yet.
  const rows = ROW_KINDS.flatMap((kind) => rowsOf(values, kind).map(figuresOf)).filter(({ name }) => name.trim());
  function priceText(price: string) {
    // A price that `isPrice` rejects becomes null rather than 0, so that only a real zero reads as
    // free.
    const amount = isPrice(price) ? decimalToMinor(price, currency) : null;
    return amount === 0 ? t("wizard.rows.free") : format.money(amount, currency);
  }
  // Place joins whichever parts exist: "Hall" and "Oslo" give "Hall, Oslo", "Hall" alone stays
  // "Hall", and neither gives a dash. Rows are keyed by position because two may bear the same
  // name.
  return (
    <Card
      title={values.displayName.trim() || t("wizard.untitledEvent")}
      subtitle={template && t("guestStart.fromTemplate", { name: templateTitle(template, t) })}
      data-walkthrough="guest-start-panel"
    >
      <DefinitionList layout="rows">
        <DefinitionItem label={t("wizard.basics.when")}>
          {format.venueTime(toApiClock(values.startDate))}
        </DefinitionItem>
        <DefinitionItem label={t("wizard.basics.where")}>
          {[values.venueName, values.city].filter(Boolean).join(", ") || "—"}
        </DefinitionItem>
        {rows.map(({ name, price }, place) => (
          <DefinitionItem key={place} label={name}>
            {priceText(price)}
          </DefinitionItem>
        ))}
      </DefinitionList>
    </Card>
  );
}
