/*
 * Lays out the expanded row of a template: its summary and audience on one side and its tiers with
 * their relative prices on the other. Blank texts show as a dash.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import type { SharedTemplate } from "./brand-templates";

/** What an organiser gets who starts from the template. */
export function TemplateDetail({ template: { summary, audience, anchorTier, tiers } }: { template: SharedTemplate }) {
  const { t } = useTranslation("eventTemplates");
  const format = useFormat();
  // The anchor is matched by name and comes first, so it reads as the anchor and not as a share of
  // 1. Of the rest, 0 reads as free and null as unpriced, which is why the falsy check is split
  // again. A price of 0.755 goes out as a share with at most two decimals.
  function priceText({ name, price }: SharedTemplate["tiers"][number]) {
    if (name === anchorTier) return t("detail.tierAnchor");
    if (!price) return t(price === 0 ? "detail.tierFree" : "detail.tierUnpriced");
    return t("detail.tierShare", { share: format.number(price, { maximumFractionDigits: 2 }) });
  }
  return (
    <div className="tw:grid tw:items-start tw:gap-6 tw:md:grid-cols-2">
      <DefinitionList className="tw:grid-cols-1">
        <DefinitionItem label={t("form.summary")}>{summary || "—"}</DefinitionItem>
        <DefinitionItem label={t("form.audience")}>{audience || "—"}</DefinitionItem>
      </DefinitionList>
      <div>
        <p className="tw:font-semibold">{t("detail.whatItBuilds")}</p>
        <p className="tw:mt-0 tw:mb-2 tw:text-sm tw:text-ink-soft">
          {t("detail.pricedAround", { anchor: anchorTier })}
        </p>
        <DefinitionList layout="rows">
          {tiers.map((tier) => (
            <DefinitionItem key={`${tier.kind}:${tier.name}`} label={tier.name}>
              {priceText(tier)}
            </DefinitionItem>
          ))}
        </DefinitionList>
      </div>
    </div>
  );
}
