/*
 * Lists traders by business name, each with a status badge and, where there is one, the code of
 * its pitch. The component only draws what it is given and fetches nothing itself.
 */
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { type Trader } from "./traders";
import { useTraderLabels } from "./useTraderLabels";

interface CompanyTradersListProps {
  traders?: Pick<Trader, "id" | "businessName" | "pitchCode" | "status">[];
}

/** The traders that belong to one of the event's outside teams. */
export function CompanyTradersList({ traders = [] }: CompanyTradersListProps) {
  const { t } = useTraderLabels();
  // Without traders the whole part goes, heading included, and a missing list counts as an empty
  // one.
  if (!traders.length) return null;
  return (
    <Part title={t("company.tradersTitle")}>
      <RecordList>
        {traders.map(({ id, businessName, pitchCode, status }) => (
          <RecordRow key={id} title={businessName} notes={pitchCode && t("series.pitch", { code: pitchCode })}>
            <StatusBadge status={status} texts="eventVendors:status" />
          </RecordRow>
        ))}
      </RecordList>
    </Part>
  );
}
