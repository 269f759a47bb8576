/*
 * Puts a draft of the card controls into words, one entry each for usage, ways to pay, cash, kinds
 * of business and dates. It reads nothing but the draft it is given, so it serves equally for the
 * card as it stands and for a conflict. A rule that sets no restriction still gets a text, so no
 * entry is left blank.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { comma } from "@/kit/values/sentences";
import { parseBankingAmount } from "../../money/amounts";
import { WAYS_TO_PAY, type CardControlsDraft } from "./card-controls";
import { readCodes } from "./merchant-categories";

export function CardControlsSummary({ draft }: { draft: CardControlsDraft }) {
  const { t } = useTranslation("vaultCards");
  const format = useFormat();
  const ways = WAYS_TO_PAY.filter((way) => draft[way]).map((way) => t(`controls.methods.${way}`));
  // Codes outside the known categories have no name to show, so they are only counted: two
  // categories and three other codes give two names and "others" with a count of 3.
  const { chosen, others } = readCodes(draft.merchantCategories);
  const places = chosen.map((id): string => t(`categories.${id}`));
  if (others.length) places.push(t("controls.summary.otherCodes", { count: others.length }));

  // Cash that is switched off comes first, as a limit may still be in the draft then. Without a
  // readable limit, cash is just called allowed.
  function cash() {
    if (!draft.cashAllowed) return t("controls.summary.noCash");
    const limit = parseBankingAmount(draft.cashMonthly, draft.currency);
    return limit
      ? t("controls.summary.cashUpTo", { amount: format.money(limit, draft.currency) })
      : t("controls.summary.cashAllowed");
  }

  function days() {
    // An empty day skips the formatting and stays empty, which picks one of four texts: both days,
    // only a start, only an end, or neither.
    const [from, to] = [draft.activeFrom, draft.activeTo].map((day) => day && format.day(day));
    if (from) return to ? t("controls.summary.between", { from, to }) : t("controls.summary.from", { from });
    return to ? t("controls.summary.until", { to }) : t("controls.summary.anyDay");
  }

  return (
    <DefinitionList className="tw:grid-cols-1 tw:sm:grid-cols-2">
      <DefinitionItem label={t("controls.usage.title")}>
        {draft.singleUse ? t("controls.usage.single") : t("controls.usage.multiple")}
      </DefinitionItem>
      <DefinitionItem label={t("controls.methods.title")}>
        {[ways.join(comma()), !draft.international && t("controls.summary.notAbroad")].filter(Boolean).join(" · ") ||
          "—"}
      </DefinitionItem>
      <DefinitionItem label={t("controls.cash.title")}>{cash()}</DefinitionItem>
      <DefinitionItem label={t("controls.categories.title")}>
        {places.join(comma()) || t("controls.summary.anyBusiness")}
      </DefinitionItem>
      <DefinitionItem label={t("controls.dates.title")}>{days()}</DefinitionItem>
    </DefinitionList>
  );
}
