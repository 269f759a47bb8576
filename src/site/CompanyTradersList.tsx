import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Part } from "@/kit/layout/Part";
import { type Trader } from "./traders";
import { useTraderLabels } from "./useTraderLabels";

interface CompanyTradersListProps {
  traders?: Pick<Trader, "id" | "businessName" | "pitchCode" | "status">[];
}

/** The traders that belong to one of the event's outside teams. */
export function CompanyTradersList({ traders = [] }: CompanyTradersListProps) {
  const { t } = useTraderLabels();
  if (!traders.length) return null;
  return (
    <Part title={t("company.tradersTitle")}>
      <ul className="tw:divide-y tw:divide-line">
        {traders.map(({ id, businessName, pitchCode, status }) => (
          <li key={id} className="tw:flex tw:items-center tw:justify-between tw:gap-3 tw:py-2">
            <span className="tw:min-w-0 tw:wrap-anywhere">
              {[businessName, pitchCode && t("series.pitch", { code: pitchCode })].filter(Boolean).join(" · ")}
            </span>
            <StatusBadge status={status} texts="eventVendors:status" />
          </li>
        ))}
      </ul>
    </Part>
  );
}
