/*
 * Sums up the chosen stay, flight or both in a card, with the total at the bottom. Names, room,
 * rate and legs come from the choice, while the days of a stay come from the search that led to
 * it. The `search` passed in must therefore be the one that produced the choice.
 */
import { useTranslation } from "react-i18next";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import type { TravelChoice } from "./choice";
import { FlightLegSummary } from "./flight-legs";
import { CancellationTimeline } from "./hotel-details";
import type { TravelSearchState } from "./search-state";
import { useTravelFormat } from "./useTravelFormat";

/** What is about to be held, beside the steps that lead there. */
export function ChoiceSummary({ choice, search }: { choice: TravelChoice; search: TravelSearchState }) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // `stay` and `flight` are each optional and shown independently. The total is always shown, and
  // a sum that can't be formatted is replaced by a text saying that the amount is unknown.
  const { stay, flight, total } = choice;
  return (
    <Card title={t("summary")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {stay && (
        <>
          <div>
            <div className="tw:font-medium">{stay.hotel.name}</div>
            <div className="tw:text-sm tw:text-ink-soft">{stay.room}</div>
          </div>
          <DefinitionList layout="rows">
            <DefinitionItem label={t("checkIn")}>{format.longDay(search.outbound)}</DefinitionItem>
            <DefinitionItem label={t("checkOut")}>{format.longDay(search.inbound)}</DefinitionItem>
          </DefinitionList>
          <CancellationTimeline offer={stay.rate} />
        </>
      )}
      {flight?.legs.map((leg, index) => (
        <FlightLegSummary key={index} leg={leg} compact />
      ))}
      <div className="tw:flex tw:justify-between tw:border-t tw:border-line tw:pt-3 tw:font-semibold">
        <span>{t("total")}</span>
        <span className="tw:tabular-nums">{format.sum(total) ?? t("amountUnknown")}</span>
      </div>
    </Card>
  );
}
