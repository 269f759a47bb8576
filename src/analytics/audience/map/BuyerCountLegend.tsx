/*
 * Keeps the look of markers by number of people in one table. The map takes a marker's look from
 * it through `bandOf` and the legend lists it, so the two agree.
 */
import { useTranslation } from "react-i18next";
import { Icon } from "@/kit/icons/Icon";

/**
 * A count's number of digits, less one, is its place here, so the order matters: 250 has three
 * digits and takes the third band; 123456 has six, is held at five and takes the last.
 */
const BANDS = [
  { label: "0-9", size: 26, color: "#dbe4fd", ink: "#1d2026" },
  { label: "10-99", size: 32, color: "#a3b7f6", ink: "#1d2026" },
  { label: "100-999", size: 40, color: "#4265e0", ink: "#ffffff" },
  { label: "1000-9999", size: 48, color: "#1f3eb0", ink: "#ffffff" },
  { label: "10000+", size: 56, color: "#101f5c", ink: "#ffffff" },
];

/** How the marker of so many people looks. */
export const bandOf = (count: number) => BANDS[Math.min(String(Math.trunc(count)).length, BANDS.length) - 1]!;

export function BuyerCountLegend({ label }: { label?: string }) {
  const { t } = useTranslation("events");
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
      <span className="tw:flex tw:items-center tw:gap-1.5 tw:font-medium tw:text-ink">
        <Icon name="team" size={16} />
        {label ?? t("geographics.numberOfBuyers")}
      </span>
      {BANDS.map((band) => (
        <span key={band.label} className="tw:flex tw:items-center tw:gap-1.5 tw:tabular-nums">
          <span style={{ background: band.color }} className="tw:size-3 tw:rounded-full" />
          {band.label}
        </span>
      ))}
    </div>
  );
}
