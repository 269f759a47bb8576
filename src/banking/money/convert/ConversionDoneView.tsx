/*
 * Confirms a conversion that has been booked, with both amounts, its status and the day on which
 * the money arrives. It draws what it is handed and asks the bank for nothing.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Callout } from "@/kit/status/Callout";
import { formatBankingMoney } from "../amounts";
import type { FxConversion } from "./conversion";
import { ConversionStatus } from "./ConversionStatus";

/**
 * `sell` and `buy` can be null where the bank's answer held no readable money, and then show as a
 * dash. A missing `settlesOn` is put into words by the fallback.
 */
export function ConversionDoneView({ result: { sell, buy, status, settlesOn } }: { result: FxConversion }) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "convert" });
  const format = useFormat();
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <Callout role="status" iconName="tick-circle">
        <strong>{t("done.title")}</strong>
        <p>{t("done.body", { sell: formatBankingMoney(sell), buy: formatBankingMoney(buy) })}</p>
      </Callout>
      <DefinitionList layout="rows">
        <DefinitionItem label={t("done.status")}>
          <ConversionStatus status={status} />
        </DefinitionItem>
        <DefinitionItem label={t("quote.arrives")}>
          {format.venueDay(settlesOn, { fallback: t("quote.notGiven") })}
        </DefinitionItem>
      </DefinitionList>
    </div>
  );
}
