/*
 * Offers two ways to list sales, with true standing for by day and false for the caller's own
 * breakdown. It keeps no state: the choice goes to onChange and comes back as isDaily.
 */
import { useTranslation } from "react-i18next";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";

interface Props {
  /** What the sales are listed by when they aren't by day. */
  label: string;
  isDaily: boolean;
  onChange: (isDaily: boolean) => void;
}

export function BreakdownSwitch({ label, isDaily, onChange }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "performance" });
  const options = [
    { value: false, label },
    { value: true, label: t("totalDailySales") },
  ];
  return (
    <SegmentedSwitch ariaLabel={t("breakdown")} isAutoWidth value={isDaily} onChange={onChange} options={options} />
  );
}
